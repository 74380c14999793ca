/*
 * Runs the application in a browser and checks that the history entries stay in step with the
 * screens, sheets and dialogs that are open, and that repeated taps and keys do not hit what they
 * uncover. One application serves all tests, while each starts with a new page and an empty list
 * of answers, which the page fills through an exposed function. Tests work from two sides: through
 * the global stage inside the page, and through the browser's history, mouse, keyboard and
 * DevTools commands. The history moves asynchronously, so checks that depend on it often poll.
 */
import { fileURLToPath } from "node:url";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import type {} from "../../src/home/search/search-screen.tsx";
import { type Application, holdBack, startApplication } from "../application.ts";

let application: Application;
/**
 * The helpers read this variable when they are called, so a test that assigns another page has
 * them act on that one. Only the page from beforeEach has the answer function, which ask needs.
 */
let page: Page;
let answers: unknown[];

beforeAll(async () => {
  application = await startApplication();
});
beforeEach(async () => {
  page = await application.open();
  answers = [];
  await page.exposeFunction("answer", (answer: unknown) => answers.push(answer));
});
afterAll(() => application.close());

const search = () => page.getByRole("searchbox");
const dialog = () => page.getByRole("dialog");
const shell = () => page.getByRole("navigation");

const openSearch = async () => {
  // Without void, evaluate would wait for whatever push returns. Below, last is needed because a
  // second search can lie on the first, and a locator that matches two elements throws.
  await page.evaluate(() => void stage.appRouter.push("SearchRoute", { tabBarType: "all" }));
  await search().last().waitFor();
};
/**
 * The closing 0 is the value of the script, so evaluate returns while the dialog is still open.
 * Its answer arrives later in answers: false for Cancel or back, true for Delete.
 */
const ask = () => page.evaluate("stage.DialogWidget.show('Delete').then(answer); 0");
/** How many presses of back the browser would tell the page of. */
const depth = () => page.evaluate(() => history.state?.depth ?? 0);
/** Has the browser go back or forward, of which the page hears only once it is released. */
const stepWhileBusy = async (steps: 1 | -1) => {
  const release = await holdBack(page, "**/busy");
  const browser = await page.context().newCDPSession(page);
  const isBusy = page.waitForRequest("**/busy");
  await page.evaluate(() => {
    // The timer lets evaluate return before the page blocks; run directly, the request would keep
    // evaluate waiting as well.
    setTimeout(() => {
      const request = new XMLHttpRequest();
      // The last argument makes the request synchronous. Until release lets it finish, no script
      // of the page runs, so no history event reaches it either.
      request.open("GET", "/busy", false);
      request.send();
      // Runs in the same task as the request, so listeners act after the browser has taken the
      // step but before the page hears of it.
      dispatchEvent(new Event("free"));
    });
  });
  await isBusy;
  // DevTools moves the browser's own list of entries without needing the blocked page. With
  // currentIndex 2 and steps -1, the target is entries[1].
  const { currentIndex, entries } = await browser.send("Page.getNavigationHistory");
  const { id: entryId } = entries[currentIndex + steps];
  await browser.send("Page.navigateToHistoryEntry", { entryId });
  return { release, browser };
};
/** Has the page loaded anew before it hears of such a step. */
const reloadDuringStep = async (steps: 1 | -1) => {
  const { release, browser } = await stepWhileBusy(steps);
  const loaded = page.waitForEvent("domcontentloaded");
  // Sent while the page is still blocked and not awaited until after release; waiting for it here
  // could last forever.
  const reload = browser.send("Page.reload");
  release();
  await Promise.all([reload, loaded]);
  // The new page may start on an entry that still has a depth from before, although nothing is
  // open, and has to find its own way back to 0.
  await expect.poll(depth).toBe(0);
  await shell().waitFor();
};

test("what is covered waits until it is on top again, or learns that it has closed", async () => {
  await openSearch();
  const wait = () =>
    page.evaluate("stage.appRouter.comesUp(stage.appRouter.stack.state.open[1]).then(answer); 0");
  await openSearch();
  await wait();
  await ask();
  // Above the shell lie two searches and the dialog. This closes the dialog with true, which is
  // the answer to ask; the first search is still covered. The next pop uncovers it and gives the
  // second true, while goHome later closes it under another search and gives false.
  await page.evaluate(() => stage.appRouter.pop(true));
  await expect.poll(() => answers).toEqual([true]);
  await page.evaluate(() => stage.appRouter.pop());
  await expect.poll(() => answers).toEqual([true, true]);
  await openSearch();
  await wait();
  await page.evaluate(() => stage.appRouter.goHome());
  await expect.poll(() => answers).toEqual([true, true, false]);
});

test("back closes what is on top, down to the shell", async () => {
  await openSearch();
  await ask();
  await dialog().waitFor();

  await page.goBack();
  await dialog().waitFor({ state: "detached" });
  expect(answers).toEqual([false]);
  expect(await search().isVisible()).toBe(true);

  await page.goBack();
  await search().waitFor({ state: "detached" });
  expect(await shell().isVisible()).toBe(true);
  expect(await depth()).toBe(0);
});

test("Escape does what back does, once the field for searching is empty", async () => {
  await openSearch();
  await search().fill("letter");
  await page.keyboard.press("Escape");
  expect(await search().inputValue()).toBe("");
  await page.keyboard.press("Escape");
  await search().waitFor({ state: "detached" });
  // Only the shell is left now, so this press has nothing to close.
  await page.keyboard.press("Escape");
  expect(await shell().isVisible()).toBe(true);
});

test("back leaves alone what has opened since it was pressed", async () => {
  await openSearch();
  await page.evaluate(() => {
    // However long this takes, to the page it is a moment.
    const now = performance.now();
    performance.now = () => now;
    addEventListener("free", () => void stage.DialogWidget.show("Delete"));
  });
  const { release } = await stepWhileBusy(-1);
  release();
  await dialog().waitFor();
  // The press took the browser from depth 1 to 0, but both the search and the new dialog stay
  // open, so the page has to restore an entry for each.
  await expect.poll(depth).toBe(2);
  expect(await dialog().isVisible()).toBe(true);

  await page.goBack();
  await dialog().waitFor({ state: "detached" });
  expect(await search().isVisible()).toBe(true);
});

test("back closes dialogs that are no routes, the topmost first, and leaves the page below", async () => {
  await openSearch();
  await page.evaluate(() => {
    for (const label of ["below", "above"]) {
      const dialog = document.createElement("dialog");
      dialog.ariaLabel = label;
      document.body.append(dialog);
      dialog.showModal();
    }
  });
  for (const name of ["above", "below"]) {
    await page.goBack();
    // Waits for hidden and not detached, because a closed dialog element stays in the document.
    // The role locator no longer counts it, which gives 1 after the first press and 0 after the
    // second.
    await page.getByRole("dialog", { name }).waitFor({ state: "hidden" });
    expect(await dialog().count()).toBe(name === "above" ? 1 : 0);
  }
  expect(await search().isVisible()).toBe(true);
  await page.goBack();
  await search().waitFor({ state: "detached" });
});

test("on a page the latest that wants back gets it, before the page closes", async () => {
  await page.evaluate(() => {
    const { appRouter, BottomSheet, createElement, Guard } = stage;
    const { answer } = globalThis as unknown as { answer: (name: string) => void };
    // This guard lies inside the other and is asked first. Each takes one press and then lets the
    // next pass, so the third press closes the sheet.
    const search = createElement(Guard, { onBack: () => answer("search") });
    const tool = createElement(Guard, { onBack: () => answer("tool") }, search);
    void appRouter.show(() => createElement(BottomSheet, { children: tool }));
  });
  await dialog().waitFor();
  for (const expected of [["search"], ["search", "tool"]]) {
    await page.goBack();
    await expect.poll(() => answers).toEqual(expected);
    expect(await dialog().isVisible()).toBe(true);
  }
  await page.goBack();
  await dialog().waitFor({ state: "detached" });
  expect(answers).toEqual(["search", "tool"]);
});

test("back closes one thing at a time also where nobody touches the page in between", async () => {
  const browser = await page.context().newCDPSession(page);
  // The browser's own button leads past all entries of a page that was not touched, as page.evaluate does.
  const press = { type: "mouseReleased", button: "back", x: 0, y: 0 } as const;
  // At depth 0 this yields no count, so polling goes on until the page has an entry again as well
  // as the expected number of dialogs.
  const expression = "history.state?.depth && document.querySelectorAll('[role=dialog]').length";
  const dialogCount = async () =>
    (await browser.send("Runtime.evaluate", { expression })).result.value;
  await page.evaluate(() => {
    const { appRouter, BottomSheet, createElement, DialogWidget, Guard } = stage;
    const children = createElement(Guard, { onBack: () => void DialogWidget.show("Delete") });
    void appRouter.show(() => createElement(BottomSheet, { children }));
  });
  await dialog().waitFor();
  // The first press goes to the guard, which opens a dialog over the sheet and makes two; the
  // second closes that dialog and leaves the sheet.
  for (const expected of [2, 1]) {
    await browser.send("Input.dispatchMouseEvent", press);
    await expect.poll(dialogCount).toBe(expected);
  }
});

test("what a button closes takes its entry along, and what opens next uses it", async () => {
  await ask();
  await page.getByRole("button", { name: "Cancel" }).click();
  await dialog().waitFor({ state: "detached" });
  // Opened at once, without waiting for the entry of the first dialog to go. A depth of 1 and not
  // 2 shows that none is left over.
  await ask();
  await expect.poll(depth).toBe(1);
  await page.getByRole("button", { name: "Delete" }).click();
  await expect.poll(depth).toBe(0);
  expect(answers).toEqual([false, true]);
});

test("forward opens nothing, and a reload leads to the shell", async () => {
  await openSearch();
  await page.goBack();
  await page.goForward();
  // Forward leads to the entry of the closed search, and the page has to leave it again by itself.
  await expect.poll(depth).toBe(0);

  await openSearch();
  await page.reload();
  await shell().waitFor();
  // A reload keeps the state of the history entry, here depth 1, although the search is gone.
  await expect.poll(depth).toBe(0);
  expect(await search().count()).toBe(0);
});

test("back still closes things on a page that was loaded anew while it went forward", async () => {
  await openSearch();
  await page.goBack();
  await search().waitFor({ state: "detached" });
  // After going back, the entry of the closed search still lies ahead, so there is one to step
  // forward to.
  await reloadDuringStep(1);
  await openSearch();
  await page.goBack();
  await search().waitFor({ state: "detached" });
});

test("back still leaves a page that was loaded anew while it returned to what stays open", async () => {
  await page.evaluate(() => {
    const { appRouter, BottomSheet, createElement, Guard } = stage;
    void appRouter.show(() => createElement(BottomSheet, { children: createElement(Guard) }));
  });
  await dialog().waitFor();
  await reloadDuringStep(-1);
  await openSearch();
  await page.goBack();
  await search().waitFor({ state: "detached" });
  // Chromium may keep one entry too many.
  for (const _ of [1, 2]) await page.goBack();
  // The tab was here before the application opened. Going back at the start of the history changes
  // nothing, so the loop may press twice even where once is enough.
  expect(page.url()).toBe("about:blank");
});

test("a page that is loaded anew comes although something was closed just before", async () => {
  await openSearch();
  await page.route("**/", async (route) => {
    // Longer than the entry of what was closed stays.
    await new Promise((resolve) => setTimeout(resolve, 1000));
    await route.continue();
  });
  const loaded = page.waitForEvent("domcontentloaded", { timeout: 5000 });
  // Both calls run in one task, so the reload is under way when the entry of the closed search is
  // due to go. A step in the history at that moment could cancel the load, and the wait for
  // domcontentloaded would time out.
  await page.evaluate(() => {
    stage.appRouter.pop();
    location.reload();
  });
  await loaded;
  await expect.poll(depth).toBe(0);
});

test("back does nothing while a tool works, and leaving asks first", async () => {
  await openSearch();
  await search().fill("report");
  await page.evaluate(() => stage.LoadingOverlay.show());
  await page.goBack();
  // The search and the overlay have an entry each. Back uses up one, and the page has to put it
  // back.
  await expect.poll(depth).toBe(2);

  const asked = page.waitForEvent("dialog");
  // Not awaited yet, since the reload cannot go on before the question is answered. Once leaving
  // is refused it never finishes, so the timeout ends it and catch turns the error into "stayed";
  // a reload that succeeds gives another value.
  const reload = page.reload({ timeout: 1000 }).catch(() => "stayed");
  expect((await asked).type()).toBe("beforeunload");
  await (await asked).dismiss();
  expect(await reload).toBe("stayed");

  await page.evaluate(() => stage.LoadingOverlay.hide());
  expect(await search().inputValue()).toBe("report");
  await page.goBack();
  await search().waitFor({ state: "detached" });
});

test("a file that is dropped on the page is shown nowhere, and a text goes into a field", async () => {
  await openSearch();
  const input = await page.context().newCDPSession(page);
  const { x, y } = (await search().boundingBox())!;
  const drop = async (data: object, place: { x: number; y: number }) => {
    for (const type of ["dragEnter", "dragOver", "drop"] as const) {
      const dragged = { items: [], dragOperationsMask: 1, ...data };
      await input.send("Input.dispatchDragEvent", { type, ...place, data: dragged });
    }
  };
  await drop({ files: [fileURLToPath(import.meta.url)] }, { x: 180, y: 400 });
  // The offsets put the drop inside the field, whose upper left corner is at x and y. The file
  // before it lands outside the field.
  await drop({ items: [{ mimeType: "text/plain", data: "lease" }] }, { x: x + 30, y: y + 10 });
  await expect.poll(() => search().inputValue()).toBe("lease");
  // A browser may open a dropped file in a tab of its own, which would make two.
  expect(page.context().pages()).toHaveLength(1);
});

test("an overlay hidden as soon as it was shown is gone", async () => {
  await page.evaluate(() => {
    stage.LoadingOverlay.show();
    stage.LoadingOverlay.hide();
  });
  expect(await dialog().count()).toBe(0);
  // The click only succeeds if nothing invisible still lies over the page and catches it.
  await page.getByRole("button", { name: "Recent" }).click();
});

test("an overlay that goes before it is seen has gone at once, and the focus is back", async () => {
  // With motion allowed, an overlay could linger for its closing animation, which is what must not
  // happen here.
  await page.emulateMedia({ reducedMotion: "no-preference" });
  await page.getByRole("button", { name: "Recent" }).focus();
  const left = await page.evaluate(async () => {
    const { activeElement, body } = document;
    const isThere = new Promise((resolve) => {
      // The observer reports in a microtask after the overlay enters the body, so hide runs once
      // it is there but before the browser has painted it.
      new MutationObserver(resolve).observe(body, { childList: true });
    });
    stage.LoadingOverlay.show();
    await isThere;
    stage.LoadingOverlay.hide();
    // Focus and dialogs are read without an await after hide, so even a short delay in cleaning up
    // would show.
    const hasFocus = document.activeElement === activeElement;
    return { hasFocus, dialogs: document.querySelectorAll("[role=dialog]").length };
  });
  expect(left).toEqual({ hasFocus: true, dialogs: 0 });
});

test("the second of a double tap does nothing on the screen that it finds, and all others count", async () => {
  await page.evaluate(() => {
    stage.appRouter.taps.reactionTime = 300;
  });
  // However long this takes, to the page it is a moment.
  await page.clock.install();
  // The clock can only be paused at a time ahead of it. From here on it moves just by runFor, so
  // the 20 ms steps stay within the reaction time of 300 and the 400 ms ones exceed it.
  await page.clock.pauseAt(Date.now() + 60_000);
  const paint = () => page.clock.runFor(20);
  const shown = () => page.getByRole("navigation").locator("[aria-current]").textContent();
  const tap = async (name: string) => {
    const { x, y } = (await page.getByRole("navigation").getByText(name).boundingBox())!;
    // Clicks at coordinates, because a click through the locator would wait until nothing covers
    // the tab, while here the sheet's button is meant to be hit.
    await page.mouse.click(x, y);
  };
  /** Closes a sheet by a tap on its button, which lies over all tabs. */
  const closeSheet = async (tab: string) => {
    await page.evaluate(() => {
      const { appRouter, BottomSheet, createElement } = stage;
      void appRouter.show((close) => {
        const style = { width: "100%", height: 200 };
        const children = createElement("button", { style, onClick: () => close() });
        return createElement(BottomSheet, { children });
      });
    });
    await dialog().getByRole("button").waitFor();
    await paint();
    await tap(tab);
    await dialog().waitFor({ state: "detached" });
    await paint();
  };
  await closeSheet("More");
  // Only 20 ms after the tap that closed the sheet and at the same place, so it is ignored. The
  // same tap counts after another 400 ms.
  await tap("More");
  expect(await shown()).toBe("Document");
  await page.clock.runFor(400);
  await tap("More");
  expect(await shown()).toBe("More");

  await closeSheet("Recent");
  // Just as soon after closing, but at another place than the tap before, so it counts at once.
  await tap("Document");
  expect(await shown()).toBe("Document");

  const pageCount = () => page.evaluate(() => stage.appRouter.pageCount);
  for (const _ of [1, 2]) await openSearch();
  expect(await pageCount()).toBe(3);
  await paint();
  await page.getByRole("button", { name: "Back" }).last().click();
  await paint();
  await page.mouse.click(28, 28);
  // The shell and two searches made three. Back closed one, and the click right after it, near the
  // corner, counts too and leaves only the shell.
  expect(await pageCount()).toBe(1);
});

test("whoever has dragged on a screen can press the same place of the next one without a pointer", async () => {
  page = await application.open({ hasTouch: true });
  await openSearch();
  const hand = await page.context().newCDPSession(page);
  const drag = "Input.dispatchTouchEvent";
  await hand.send(drag, { type: "touchStart", touchPoints: [{ x: 180, y: 400 }] });
  await hand.send(drag, { type: "touchMove", touchPoints: [{ x: 180, y: 200 }] });
  await hand.send(drag, { type: "touchEnd", touchPoints: [] });
  await page.goBack();
  await search().waitFor({ state: "detached" });
  // As screen readers do.
  const click = { detail: 1, clientX: 180, clientY: 400 };
  // The event arrives without any pointer events before it, at the point where the drag began. It
  // must not be taken for the second tap of that touch.
  await page.getByRole("navigation").getByText("More").dispatchEvent("click", click);
  expect(await page.getByRole("navigation").locator("[aria-current]").textContent()).toBe("More");
});

test("a key that is held or pressed twice does nothing on the screen that it finds, and a later one counts", async () => {
  await page.evaluate(() => {
    stage.appRouter.taps.reactionTime = 300;
  });
  await page.clock.install();
  await page.clock.pauseAt(Date.now() + 60_000);
  const shown = () => shell().locator("[aria-current]").textContent();
  await ask();
  await dialog().getByRole("button", { name: "Cancel" }).focus();
  await page.keyboard.down("Enter");
  await dialog().waitFor({ state: "detached" });
  await shell().getByRole("button", { name: "More" }).focus();
  await page.clock.runFor(400);
  // Once more without a release, it is a held one.
  await page.keyboard.down("Enter");
  await page.keyboard.up("Enter");
  expect(await shown()).toBe("Document");
  // A fresh press, but the clock has not moved since the repeated one, so it is still too early.
  await page.keyboard.press("Enter");
  expect(await shown()).toBe("Document");
  await page.clock.runFor(400);
  await page.keyboard.press("Enter");
  expect(await shown()).toBe("More");
});

test("a double tap leaves the browser's dialog open that it has opened, and a later one beside it closes it", async () => {
  await page.evaluate(() => {
    stage.appRouter.taps.reactionTime = 300;
    const element = document.body.appendChild(document.createElement("dialog"));
    element.setAttribute("closedby", "any");
    // With once, later clicks do not call showModal again and can only close the dialog.
    addEventListener("click", () => element.showModal(), { once: true });
  });
  await page.clock.install();
  await page.clock.pauseAt(Date.now() + 60_000);
  // The first click opens the dialog and the second falls beside it, which closedby would take as
  // a wish to close. It has to stay open until a click after the reaction time.
  await page.mouse.dblclick(9, 9);
  expect(await dialog().count()).toBe(1);
  await page.clock.runFor(400);
  await page.mouse.click(9, 9);
  expect(await dialog().count()).toBe(0);

  // No click follows this press, and none closes the dialog.
  await page.mouse.click(9, 9, { button: "right" });
  await page.evaluate(() => document.querySelector("dialog")!.showModal());
  // The clock has stood still since the right press, so this also shows that such a press does not
  // make the page hold the dialog open.
  await page.keyboard.press("Escape");
  expect(await dialog().count()).toBe(0);
});
