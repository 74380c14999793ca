/*
 * Drives the document lists and what is done to their files in a real browser, and checks both the
 * page and the storage folder. One application serves the whole run; before a test the folder is
 * emptied, then the test usually writes files and calls open, which sets the page that the locator
 * helpers read. Trouble is staged in between: requests are held, refused or dropped with routes,
 * files are removed from under the page, and time and frames are stopped by holdFrames.
 */
import { existsSync, readdirSync, rmSync, utimesSync } from "node:fs";
import { join } from "node:path";
import type { BrowserContextOptions, Page } from "playwright-core";
import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import { makePdf, writeInto } from "../../../../tools/testing/files.ts";
import { type Application, holdBack, startApplication } from "../application.ts";

let application: Application;
let page: Page;

beforeAll(async () => {
  application = await startApplication();
});
beforeEach(() => {
  for (const name of readdirSync(application.storage)) {
    rmSync(join(application.storage, name), { recursive: true });
  }
});
afterAll(() => application.close());

async function open(options?: BrowserContextOptions): Promise<void> {
  page = await application.open(options);
}

/** Makes documents, each a day older than the one before and one byte larger. */
function write(...paths: string[]): void {
  // With three paths the first is empty and from now, the second has one byte and is from
  // yesterday, the third has two and is a day older still. As the lists begin with the newest, the
  // order of the arguments is the order expected on the page.
  paths.forEach((path, index) => {
    const place = writeInto(application.storage, path, "x".repeat(index));
    // utimesSync takes seconds, not milliseconds.
    const time = Date.now() / 1000 - index * 86_400;
    utimesSync(place, time, time);
  });
}

/** The rows in sight. */
const rows = () => page.locator("li:not([inert] *):visible");
/**
 * Matches a part of the row's text and ignores case, so names used in one test must not contain
 * each other.
 */
const row = (name: string) => rows().filter({ hasText: name });
/**
 * The whole name has to match: "Bookmark" finds the button in the navigation, but not a row's
 * "Bookmark, Lease.pdf".
 */
const button = (name: string) => page.getByRole("button", { name, exact: true });
const dialog = () => page.getByRole("dialog");
/** Waits until nothing lies over the page any more. */
const pageIsFree = () => dialog().waitFor({ state: "detached" });

/** Stops the clock, and makes the page so busy that a frame comes only when the returned function is called. */
async function holdFrames(): Promise<() => Promise<void>> {
  // The order matters: installing the clock puts its own requestAnimationFrame in place, which the
  // list of callbacks then replaces.
  await page.clock.install();
  await page.clock.pauseAt(Date.now() + 60_000);
  const late = await page.evaluateHandle(() => {
    const callbacks: FrameRequestCallback[] = [];
    // push returns the new length, which serves as the frame's number.
    globalThis.requestAnimationFrame = (callback) => callbacks.push(callback);
    return callbacks;
  });
  return () =>
    late.evaluate((callbacks) => {
      // splice empties the list first, so a callback that asks for another frame waits for the
      // next call.
      for (const callback of callbacks.splice(0)) callback(performance.now());
    });
}

/** Waits until the list in sight shows exactly these files. */
async function expectNames(...names: string[]): Promise<void> {
  // Names are read from the bdi of a row, and their order counts.
  const read = () =>
    rows().evaluateAll((all) => all.map((li) => li.querySelector("bdi")?.textContent));
  await expect.poll(read, { timeout: 30_000 }).toEqual(names);
}

test("documents are listed, sorted, bookmarked, found and deleted, and bookmarks stay", async () => {
  write("Report.pdf", "Contracts/Lease.pdf", "Budget.xlsx", "Android/hidden.pdf", "photo.jpg");
  await open();
  // The file under Android and the picture are left out.
  await expectNames("Report.pdf", "Lease.pdf", "Budget.xlsx");

  await button("Sort by").click();
  await dialog().getByText("(A-Z)").click();
  await button("Save").click();
  await pageIsFree();
  await expectNames("Budget.xlsx", "Lease.pdf", "Report.pdf");

  await row("Lease.pdf").getByRole("button", { name: "Bookmark, Lease.pdf" }).click();
  await button("Search").click();
  await page.getByRole("searchbox").waitFor();
  await expectNames("Budget.xlsx", "Lease.pdf", "Report.pdf");
  // Capitals and the space at the end must not keep Report.pdf from being found.
  await page.keyboard.type("REP ");
  await page.getByText("1 result").waitFor();
  await row("Report.pdf").getByRole("button", { name: "More" }).last().click();
  await button("Delete from Device").click();
  await dialog().filter({ hasText: "Are you sure" }).getByText("Report.pdf").waitFor();
  await button("Delete").click();
  await page.getByText("No documents found").waitFor();
  expect(existsSync(join(application.storage, "Report.pdf"))).toBe(false);

  // After a restart the bookmark can come only from what was stored.
  await application.restart();
  await open();
  await expectNames("Budget.xlsx", "Lease.pdf");
  await button("Bookmark").last().click();
  await expectNames("Lease.pdf");
});

test("a list of any length has few rows, and a swipe leads to the next kind", async () => {
  const names = Array.from({ length: 300 }, (_, index) => `${String(index).padStart(3, "0")}.pdf`);
  write(...names);
  await open({ hasTouch: true });
  await row("000.pdf").waitFor();
  await rows().first().hover();
  // The list may still be filling.
  const scrollToEnd = async () => {
    await page.mouse.wheel(0, 100_000);
    return row("299.pdf").isVisible();
  };
  await expect.poll(scrollToEnd).toBe(true);
  // The end of 300 rows has been reached, yet fewer than 60 are in the page, so rows far out of
  // sight are not kept.
  expect(await rows().count()).toBeLessThan(60);

  // To the left by 280 pixels at one height, which makes it a swipe to the next tab and not a
  // scroll.
  await swipe([300, 400], [20, 400]);
  await page.getByRole("tab", { name: "PDF", selected: true }).waitFor();
  await row("000.pdf").waitFor();
});

test("who pulls a page down keeps what is on it", async () => {
  write("Report.pdf");
  await open({ hasTouch: true });
  await button("Search").click();
  await page.getByRole("searchbox").fill("rep");
  await swipe([20, 20], [20, 700]);
  // Meanwhile it would have been loaded anew.
  await row("Report.pdf").getByRole("button", { name: "More" }).last().click();
  await dialog().waitFor();
  await page.goBack();
  await pageIsFree();
  expect(await page.getByRole("searchbox").inputValue()).toBe("rep");
});

test("a list is one stop for Tab, and other keys move among its rows", async () => {
  write(...Array.from({ length: 300 }, (_, index) => `${String(index).padStart(3, "0")}.pdf`));
  await open();
  // End has to lead to 299.pdf, so the list must know its full length before a key is pressed.
  await page.locator('li[aria-setsize="300"]').first().waitFor();
  const focused = () =>
    page.evaluate(() => {
      const { activeElement } = document;
      // The bookmark and More buttons carry a label; what is focused for the document itself has
      // none and is told by the bdi in it.
      return activeElement?.ariaLabel ?? activeElement?.querySelector("bdi")?.textContent;
    });
  const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key);
    return focused();
  };
  await page.getByRole("tab", { name: "All" }).focus();
  expect(await press("Tab")).toBe("000.pdf");
  // From 000.pdf two rows down to 002.pdf, then right to its bookmark button.
  expect(await press("ArrowDown", "ArrowDown", "ArrowRight")).toBe("Bookmark, 002.pdf");
  // Up and down keep the column: from the bookmark of 002.pdf to that of 001.pdf, and right from
  // there to More.
  expect(await press("ArrowUp", "ArrowRight")).toBe("More, 001.pdf");
  // Keys held with Alt or Control belong to the browser and must not move the focus.
  expect(await press("Alt+ArrowLeft", "Control+PageDown")).toBe("More, 001.pdf");
  expect(await press("End")).toBe("More, 299.pdf");
  // Two steps left pass the bookmark and end on the document itself, so up leads to the document
  // above and no longer to a button beside it.
  expect(await press("ArrowLeft", "ArrowLeft", "ArrowUp")).toBe("298.pdf");
  expect(await press("Home")).toBe("000.pdf");
  await press("Shift+Tab");
  expect(await page.getByRole("tablist").locator(":focus").count()).toBe(1);
  // The first Tab enters the list, the second leaves it past all 300 rows.
  expect(await press("Tab", "Tab")).toBe("AI Assistant");
  await press("Tab");
  expect(await page.getByRole("navigation").locator(":focus").count()).toBe(1);
});

test("the focus goes on to the next row when a document is deleted", async () => {
  write("a.pdf", "b.pdf", "c.pdf");
  await open();
  // Keys instead of clicks throughout, so the focus is really where a keyboard user would have it.
  await button("Search").press("Enter");
  await page.getByRole("searchbox").waitFor();
  await expectNames("a.pdf", "b.pdf", "c.pdf");
  await button("More, b.pdf").last().press("Enter");
  await button("Delete from Device").press("Enter");
  await button("Delete").press("Enter");
  await expectNames("a.pdf", "c.pdf");
  // What is focused must itself contain the name of c.pdf, the row that came after the deleted
  // one.
  await expect.poll(() => page.locator("li :focus bdi").first().textContent()).toBe("c.pdf");
});

test("the lists look again when the user comes back from elsewhere", async () => {
  await open();
  await button("More, Sample File.pdf").first().waitFor();
  // Written while the page is open: the focus event on the window is what makes the lists look
  // again.
  write("new.pdf");
  await page.evaluate(() => dispatchEvent(new Event("focus")));
  await expectNames("new.pdf");
});

test("only what is ticked is deleted, and what can't be deleted stays and is named", async () => {
  write("a.pdf", "b.pdf", "c.pdf", "d.docx");
  await open();
  await row("d.docx").waitFor();
  // Deleting b.pdf is answered with 403, while other requests for it pass.
  await page.route(/^.*path=.*b\.pdf$/, (route) =>
    route.request().method() === "DELETE" ? route.fulfill({ status: 403 }) : route.continue(),
  );

  await button("Select").click();
  for (const name of ["a.pdf", "b.pdf"]) await page.getByRole("checkbox", { name }).click();
  // With two files ticked, going back asks first, and Cancel has to keep both ticks.
  await page.goBack();
  await dialog().getByText("Exit and discard the changes?").waitFor();
  await dialog().getByRole("button", { name: "Cancel" }).click();
  await pageIsFree();
  await page.getByText("Selected: 2").waitFor();

  await button("Delete").click();
  await dialog().getByText("delete 2 files?").waitFor();
  await dialog().getByRole("button", { name: "Delete" }).click();
  await page.getByText(/no permission.*b\.pdf/).waitFor();
  // a.pdf is gone, b.pdf was refused, and the other two were not ticked.
  expect(readdirSync(application.storage).sort()).toEqual(["b.pdf", "c.pdf", "d.docx"]);
});

test("the focus stays with the button that deleted what was ticked", async () => {
  write("a.pdf", "b.pdf");
  await open();
  await button("Select").press("Enter");
  await page.getByRole("checkbox", { name: "a.pdf" }).press("Space");
  await button("Delete").press("Enter");
  // The dialog has to take the focus from the footer's button before it can give it back.
  await dialog().and(page.locator(":focus-within")).waitFor();
  await dialog().getByRole("button", { name: "Delete" }).press("Enter");
  await page.getByText("Selected: 0").waitFor();
  await expect.poll(() => page.locator("footer :focus").textContent()).toBe("Delete");
  // Nothing is ticked now, so the button must not open its dialog.
  await page.keyboard.press("Enter");
  expect(await dialog().count()).toBe(0);
});

test("who taps twice until the selection is seen selects nothing", async () => {
  write("Report.pdf");
  await open();
  await row("Report.pdf").waitFor();
  // The place is measured once, so that the taps fall on it whatever lies there by then.
  const { x, y } = (await button("Select").boundingBox())!;
  const tap = () => page.mouse.click(x + 9, y + 9);
  const paint = await holdFrames();
  await page.evaluate(() => {
    stage.appRouter.taps.reactionTime = 300;
  });
  // Traced with a reaction time of 300: the first tap opens the selection, and the 400
  // milliseconds before it is painted don't count. The second tap follows right after the painting
  // and is dropped, so 0 are selected. Another 400 milliseconds later the third one counts, which
  // makes 1.
  await tap();
  await page.clock.runFor(400);
  await paint();
  await tap();
  const count = () => page.getByRole("heading", { name: "Selected" }).textContent();
  expect(await count()).toBe("Selected: 0");
  await page.clock.runFor(400);
  await tap();
  expect(await count()).toBe("Selected: 1");
});

test("who taps anywhere else before the selection is seen selects nothing either", async () => {
  write("Report.pdf");
  await open();
  await row("Report.pdf").waitFor();
  const paint = await holdFrames();
  await button("Select").click();
  const box = page.getByRole("checkbox", { name: "Report.pdf" });
  // The checkbox already has its place in the document here, though no frame has shown it.
  const { x, y } = (await box.boundingBox())!;
  const tap = () => page.mouse.click(x + 9, y + 9);
  await tap();
  expect(await box.isChecked()).toBe(false);
  await paint();
  // The same tap that was dropped before the frame ticks the box after it.
  await tap();
  expect(await box.isChecked()).toBe(true);
});

test("a notice stays until it could be read, however late it is painted", async () => {
  await open();
  const paint = await holdFrames();
  await page.evaluate(() => {
    // A zip file can't be opened, which brings the notice; no such file has to exist.
    stage.FileUtils.openFile({ path: "/a.zip", size: 1, modified: 0 });
  });
  const notice = page.getByText("not support");
  // Ten seconds pass unpainted and the notice is still there; the same ten after the painting end
  // it.
  await page.clock.runFor(10_000);
  expect(await notice.count()).toBe(1);
  await paint();
  await page.clock.runFor(10_000);
  expect(await notice.count()).toBe(0);
});

test("who deletes all bookmarked documents keeps the others", async () => {
  write("a.pdf", "b.pdf", "c.pdf");
  await open();
  await row("b.pdf").getByRole("button", { name: "Bookmark" }).click();
  await page.getByRole("navigation").getByText("Bookmark").click();
  await expectNames("b.pdf");
  await button("Select").click();
  // All means what this list shows, which is b.pdf alone.
  await page.getByRole("checkbox", { name: "All", exact: true }).click();
  await button("Delete").click();
  await dialog().getByRole("button", { name: "Delete" }).click();
  await expect.poll(() => readdirSync(application.storage).sort()).toEqual(["a.pdf", "c.pdf"]);
});

test("a document that has gone is named when something is done with it, and leaves the list", async () => {
  // One file for each action: a.pdf is renamed, b.pdf shared, c.pdf printed and d.pdf locked. Each
  // is removed once the page has listed it, so the application learns of the loss from the action
  // itself.
  write("a.pdf", "b.pdf", "c.pdf", "d.pdf");
  await open();
  await row("a.pdf").getByRole("button", { name: "More" }).click();
  await button("Rename").click();
  rmSync(join(application.storage, "a.pdf"));
  await page.getByRole("textbox").fill("new");
  await button("Save").click();
  await page.getByText(/^File Not Found: .*a\.pdf/).waitFor();

  await open();
  await expectNames("b.pdf", "c.pdf", "d.pdf");
  await button("Select").click();
  await page.getByRole("checkbox", { name: "All", exact: true }).click();
  rmSync(join(application.storage, "b.pdf"));
  await button("Share").click();
  // Without a comma in the notice it names b.pdf alone, though three files were ticked.
  await page.getByText(/^File Not Found: [^,]*b\.pdf[^,]*$/).waitFor();
  await expectNames("c.pdf", "d.pdf");

  await open();
  await row("c.pdf").getByRole("button", { name: "More" }).click();
  rmSync(join(application.storage, "c.pdf"));
  await button("Print").click();
  await page.getByText(/^File Not Found: .*c\.pdf/).waitFor();
  await expectNames("d.pdf");

  await row("d.pdf").getByRole("button", { name: "More" }).click();
  rmSync(join(application.storage, "d.pdf"));
  await button("Lock PDF").click();
  await page.getByRole("textbox").fill("secret");
  await button("Confirm").click();
  await page.getByText(/^File Not Found: .*d\.pdf/).waitFor();
});

test("a bookmark that can't be kept goes back, and a notice says so", async () => {
  write("a.pdf");
  await open();
  await row("a.pdf").waitFor();
  await page.route("**/settings", (route) => route.fulfill({ status: 500 }));
  // The pressed state is part of the search, so waiting for star(false) after the notice means
  // that the bookmark was taken back.
  const star = (pressed: boolean) =>
    row("a.pdf").getByRole("button", { name: "Bookmark", pressed });
  await star(false).click();
  await page.getByText(/An error occurred: .*a\.pdf/).waitFor();
  await star(false).waitFor();
});

test("where the phone is to blame, the notices say so and name no document", async () => {
  write("a.pdf");
  await open();
  await row("a.pdf").waitFor();
  // An aborted request fails like one to a server that is gone, unlike the answers with a status
  // further down.
  await page.route(/\/(files|settings)/, (route) => route.abort());
  const gone = page.getByText("Paperlon is no longer running");
  const remove = async () => {
    await row("a.pdf").getByRole("button", { name: "More" }).click();
    await button("Delete from Device").click();
    await button("Delete").click();
  };
  await remove();
  await gone.waitFor();
  await row("a.pdf").getByRole("button").first().click();
  await dialog().filter({ has: gone }).waitFor();
  await button("OK").click();
  await pageIsFree();

  await page.unrouteAll();
  // In HTTP, 507 means that the storage is full.
  await page.route("**/settings", (route) => route.fulfill({ status: 507 }));
  await row("a.pdf").getByRole("button", { name: "Bookmark" }).click();
  await page.getByText("There is no space left").waitFor();

  await page.route("**/files?*", (route) => route.fulfill({ status: 403 }));
  await row("a.pdf").getByRole("button").first().click();
  await dialog().getByText("There is no permission").waitFor();
});

test("a document is renamed in its folder, unless the name is taken", async () => {
  write("Letters/old.PDF", "Letters/taken.pdf");
  await open();
  await row("old.PDF").getByRole("button", { name: "More" }).click();
  await button("Rename").click();
  const rename = async (name: string) => {
    await page.getByRole("textbox").fill(name);
    // As from a double tap.
    await page.locator("form").evaluate((form: HTMLFormElement) => {
      form.requestSubmit();
      form.requestSubmit();
    });
  };
  // taken.pdf lies in the same folder, so the name is refused and the dialog stays for another
  // try.
  await rename("taken");
  await page.getByText("already exists").waitFor();
  // The next try begins at once: a phone's keyboard stays with the field. It would be gone from the lists.
  await button("Clear").click();
  await page.keyboard.type("._new");
  await button("Save").click();
  await page.getByText("without special characters").waitFor();
  // The field is not cleared before: the refused name has to give way to what is typed, or
  // "._newnew" would stand there.
  await page.keyboard.type("new");
  expect(await page.getByRole("textbox").inputValue()).toBe("new");
  // Such a letter takes three bytes in UTF-8: 84 of them are 252, and with the four of the ending
  // 256, one more than the 255 that common file systems allow for a name.
  await rename("\u4e00".repeat(84));
  // As when a phone's keyboard is open.
  await page.evaluate(() => {
    // The height is replaced on the object itself and the event tells the page of it, since no
    // real keyboard opens here.
    Object.defineProperty(visualViewport, "height", { value: 400 });
    visualViewport!.dispatchEvent(new Event("resize"));
  });
  const noticeTop = async () => (await page.getByText("too long").boundingBox())!.y;
  // Above the 400 pixels that remain, with 40 to spare.
  await expect.poll(noticeTop).toBeLessThan(360);
  expect(await page.getByRole("textbox").inputValue()).toHaveLength(84);

  // The spaces around the name are dropped, and PDF becomes pdf.
  await rename(" new ");
  await pageIsFree();
  await expectNames("new.pdf", "taken.pdf");
  // A second request for the same change would fail, as old.PDF is gone by then.
  expect(await page.getByText(/An error occurred: .*old/).count()).toBe(0);
  expect(readdirSync(join(application.storage, "Letters"))).toEqual(["new.pdf", "taken.pdf"]);
});

test("a dialog with a field shows at once, and its next try clears an error", async () => {
  write("old.pdf", "taken.pdf");
  await open({ hasTouch: true });
  await row("old.pdf").getByRole("button", { name: "More" }).click();
  // Where the field had the focus before the dialog shows, that would wait for a keyboard.
  await page.evaluate(() => {
    const watch = () => {
      const overlay = document.querySelector("form")?.closest("[class*=overlay]");
      const isHidden = overlay && getComputedStyle(overlay).clipPath !== "none";
      // The title keeps what happened in a passing frame, which a look from outside could miss.
      if (isHidden && document.activeElement?.matches("input")) document.title = "waits";
      requestAnimationFrame(watch);
    };
    watch();
  });
  await button("Rename").click();
  await expect.poll(() => page.locator("input:focus").inputValue()).toBe("old");
  expect(await page.title()).not.toBe("waits");

  await page.getByRole("textbox").fill("taken");
  await button("Save").click();
  await page.getByText("already exists").waitFor();
  await page.getByRole("textbox").fill("new");
  await button("Save").click();
  await pageIsFree();
  expect(await page.getByText("already exists").count()).toBe(0);
});

test("a name that is refused late leaves alone what was typed since", async () => {
  write("old.pdf", "taken.pdf");
  await open();
  // The refusal of "taken" is to come after the field was filled with "ne".
  const release = await holdBack(page, "**/files/name?*");
  await row("old.pdf").getByRole("button", { name: "More" }).click();
  await button("Rename").click();
  const field = dialog().getByRole("textbox");
  await field.fill("taken");
  await page.keyboard.press("Enter");
  await field.fill("ne");
  release();
  await page.getByText("already exists").waitFor();
  await page.keyboard.type("w");
  // Had the refusal selected the text, "w" would have replaced "ne".
  expect(await field.inputValue()).toBe("new");
});

test("who presses Enter once more while the dialog closes renames a document once", async () => {
  write("old.pdf");
  // With motion the closing takes some frames, and in these the form can still be submitted.
  await open({ reducedMotion: "no-preference" });
  const requests: string[] = [];
  page.on("request", (request) => {
    if (request.url().includes("/files/name?")) requests.push(request.url());
  });
  await row("old.pdf").getByRole("button", { name: "More" }).click();
  await button("Rename").click();
  await page.getByRole("textbox", { name: "File name" }).fill("new");
  // Started before Enter is pressed and awaited after it: it looks at each frame whether the
  // dialog is leaving, and then submits once more.
  const pressed = page.evaluate(async () => {
    const form = document.querySelector("form")!;
    while (!form.closest("[data-exiting]")) await new Promise(requestAnimationFrame);
    form.requestSubmit();
  });
  await page.keyboard.press("Enter");
  await pressed;
  await expect.poll(() => dialog().count()).toBe(0);
  expect(requests).toHaveLength(1);
});

test("who taps a notification while a document gets its name is led there after that", async () => {
  write("old.pdf");
  await open();
  const release = await holdBack(page, "**/files/name?*");
  await row("old.pdf").getByRole("button", { name: "More" }).click();
  await button("Rename").click();
  await dialog().getByRole("textbox").fill("new");
  await page.keyboard.press("Enter");
  // Not awaited yet, since the answer comes only after the renaming, which is still held.
  const answer = page.evaluate(() => stage.handleTapActionOnNotification("openRecent"));
  // It looks what is open within that time.
  await page.waitForTimeout(200);
  release();
  await answer;
  await page.getByRole("heading", { name: "Recent" }).waitFor();
});

test.each([
  { way: "zoom", viewport: { width: 180, height: 400 }, textSize: 16 },
  { way: "text size", viewport: { width: 360, height: 800 }, textSize: 32 },
])("everything has its place where it is twice as large by the browser's $way", async (large) => {
  write("Contract.pdf", "Lease shed.pdf");
  await open({ viewport: large.viewport });
  await page.addStyleTag({ content: `html { font-size: ${large.textSize}px }` });
  const name = row("Contract.pdf").getByText("Contract.pdf");
  const readSize = (element: Element) => Number.parseFloat(getComputedStyle(element).fontSize);
  // 14 pixels at a text size of 16, and 28 at 32.
  expect(await name.evaluate(readSize)).toBe((14 * large.textSize) / 16);
  // Nothing is cut off: the content fits into the element, and the element ends within the window.
  const isWhole = (element: Element) =>
    element.scrollWidth <= element.clientWidth &&
    element.scrollHeight <= element.clientHeight &&
    element.getBoundingClientRect().right <= innerWidth;
  expect(await page.getByRole("tab", { name: "PDF" }).evaluate(isWhole)).toBe(true);
  expect(await row("Contract.pdf").locator("[data-row]").evaluate(isWhole)).toBe(true);
  expect(await row("Lease shed.pdf").getByText("Lease shed.pdf").evaluate(isWhole)).toBe(true);

  // Where a line ends right behind the bar, which depends on the letters.
  const isBarWithSize = (details: HTMLElement) => {
    const letters = document.createRange();
    const text = details.firstChild as Text;
    const boxOf = (start: number, end: number) => {
      letters.setStart(text, start);
      letters.setEnd(text, end);
      return letters.getBoundingClientRect();
    };
    const bar = text.data.indexOf("|");
    details.style.cssText = "max-width: none; white-space: nowrap";
    // Wide enough for the text up to the bar and one pixel more, so what follows has to wrap. The
    // bar must then go down with it: its top equals that of the last letter.
    details.style.width = `${boxOf(0, bar + 1).width + 1}px`;
    details.style.whiteSpace = "normal";
    return boxOf(bar, bar + 1).top === boxOf(text.length - 1, text.length).top;
  };
  expect(await row("Contract.pdf").getByText("|").evaluate(isBarWithSize)).toBe(true);

  await row("Contract.pdf").getByRole("button", { name: "More" }).click();
  await button("Rename").click();
  expect(await button("Save").evaluate(isWhole)).toBe(true);
});

test("more documents are shared than a browser downloads at once", async () => {
  // Sorted as text, so 10.pdf and 11.pdf come before 2.pdf.
  const names = Array.from({ length: 12 }, (_, index) => `${index}.pdf`).sort();
  // Damaged ones would still be read whole, to find out whether they need a password.
  const file = makePdf(["Shared"]);
  for (const name of names) writeInto(application.storage, name, file);
  await open();
  const downloads = new Set<string>();
  page.on("download", (download) => downloads.add(download.suggestedFilename()));
  // Of too many requests at once a browser refuses some.
  let [asked, most] = [0, 0];
  await page.route("**/files?*", async (route) => {
    // asked counts the requests under way, and most keeps their highest number.
    most = Math.max(most, ++asked);
    // The first comes after others.
    if (most === 1) await page.waitForTimeout(100);
    const response = await route.fetch();
    // Counted down before the answer is passed on, or the request that follows it could be counted
    // as one too many.
    asked--;
    await route.fulfill({ response });
  });
  await button("Select").click();
  await page.getByRole("checkbox", { name: "All", exact: true }).click();
  for (const _ of ["once", "and once more"]) {
    downloads.clear();
    await button("Share").click();
    await page.getByRole("dialog").getByText("/12").first().waitFor();
    // A Set keeps the order in which it was filled, so this also checks that the files come in
    // order though the first request is slow.
    await expect.poll(() => [...downloads]).toEqual(names);
  }
  expect(most).toBe(4);
});

test("who gives up a document that takes long to be shared gets the next one alone", async () => {
  write("slow.pdf", "quick.pdf");
  await open();
  const downloads: string[] = [];
  page.on("download", (download) => downloads.push(download.suggestedFilename()));
  // Held to the end of the test, so slow.pdf can't be ready before it is given up.
  const release = await holdBack(page, "**/files?*slow.pdf");
  const share = async (name: string) => {
    await row(name).getByRole("button", { name: "More" }).click();
    await button("Share").click();
  };
  await share("slow.pdf");
  await dialog().getByText("0/1").waitFor();
  await page.goBack();
  await pageIsFree();
  // Any sooner it would count as a second tap.
  await page.waitForTimeout(1000);
  await share("quick.pdf");
  await expect.poll(() => downloads).toEqual(["quick.pdf"]);
  release();
});

test("who shares a document that takes longer than their tap counts can tap once more", async () => {
  write("slow.pdf");
  await open();
  const shared: string[] = [];
  // Lets the replaced share function in the page report to the list out here.
  await page.exposeFunction("note", (name: string) => shared.push(name));
  // Whatever a test asks the browser counts as a tap there.
  const activation = await page.evaluateHandle(() => {
    const activation = { isActive: false };
    // Listens while the event is on its way down, so the flag is set before handlers on the
    // clicked elements run.
    addEventListener("click", () => Object.assign(activation, { isActive: true }), true);
    const share = async ({ files }: { files: File[] }) => {
      // Browsers refuse in this way when no tap lies close enough behind.
      if (!activation.isActive) throw new DOMException("It needs a tap", "NotAllowedError");
      Reflect.get(window, "note")(files[0].name);
    };
    const values = { userActivation: activation, canShare: () => true, share };
    for (const [name, value] of Object.entries(values)) {
      Object.defineProperty(navigator, name, { value });
    }
    return activation;
  });
  const release = await holdBack(page, "**/files?*slow.pdf");
  await row("slow.pdf").getByRole("button", { name: "More" }).click();
  await button("Share").click();
  await dialog().getByText("0/1").waitFor();
  // The tap has run out while the file was still on its way.
  await activation.evaluate((activation) => Object.assign(activation, { isActive: false }));
  release();
  await dialog().getByText("slow.pdf").waitFor();
  // So nothing was shared by itself; the dialog offers the file with a new button, whose click
  // renews the flag.
  expect(shared).toEqual([]);
  await dialog().getByRole("button", { name: "Share" }).click();
  await expect.poll(() => shared).toEqual(["slow.pdf"]);
});

test("nothing counts as not found while the phone is still being searched", async () => {
  write("Report.pdf");
  await open();
  await page.addInitScript(() => {
    const { fetch } = globalThis;
    const released = new Promise((resolve) => addEventListener("release", resolve));
    globalThis.fetch = async (address, options) => {
      const answer = await fetch(address, options);
      // Answers to other requests pass unchanged.
      if (!`${address}`.startsWith("/files/walk")) return answer;
      const { readable, writable } = new TransformStream<Uint8Array, Uint8Array>({
        // While start hasn't ended, the stream takes nothing from the real answer: the page gets a
        // first line without files and then waits for the release event.
        async start(stream) {
          stream.enqueue(new TextEncoder().encode('{"files":[],"unreadable":[]}\n'));
          await released;
        },
      });
      void answer.body!.pipeTo(writable);
      return new Response(readable);
    };
  });
  await page.reload();
  for (const name of ["Select", "Search", "More", "Lock PDF"]) {
    await button(name).click();
    // Longer than a tool takes to list what is there.
    await page.waitForTimeout(300);
    expect(await page.getByText("No documents found").count()).toBe(0);
    // More stays open, since Lock PDF is found there.
    if (name === "Select" || name === "Search") await page.goBack();
  }
  await page.evaluate(() => dispatchEvent(new Event("release")));
  await page.getByRole("group", { name: "Lock PDF" }).getByText("Report.pdf").waitFor();
});

test("a screen reader finds the page in sight alone", async () => {
  await open();
  for (const name of ["Recent", "More"]) await button(name).click();
  const session = await page.context().newCDPSession(page);
  const { nodes } = await session.send("Accessibility.getFullAXTree");
  // Two pages were visited, yet the tree that screen readers get must have one main part.
  expect(nodes.filter(({ role }) => role?.value === "main")).toHaveLength(1);
});

test("the names of all tabs can be read", async () => {
  await open();
  const contrastToWhite = (element: Element) => {
    const [red, green, blue] = getComputedStyle(element)
      .color.match(/\d+/g)!
      .map((part) => (Number(part) / 255) ** 2.2);
    // The contrast ratio of WCAG, with white's 1 + 0.05 above. The power of 2.2 is close to the
    // curve of sRGB: a grey of 102 has (102 / 255) ** 2.2 = 0.13 and reaches about 5.7, while one
    // of 153 has 0.33 and would fail with 2.8.
    return 1.05 / (0.2126 * red + 0.7152 * green + 0.0722 * blue + 0.05);
  };
  for (const name of await page.locator("nav button, [role=tab]").all()) {
    expect(await name.evaluate(contrastToWhite)).toBeGreaterThan(4);
  }
});

test("without documents each list has a sample", async () => {
  // The storage was emptied before, and nothing is written here.
  await open();
  await page
    .getByRole("tabpanel", { name: "ALL" })
    .getByRole("button", { name: /^Sample File.pdf/ })
    .click();
  await page.getByText("This is a file sample").waitFor();
});

test("a row that has just come to another one's place takes a tap only from who made that one go", async () => {
  write(...Array.from({ length: 20 }, (_, index) => `${10 + index}.pdf`));
  await open();
  const bookmark = (name: string) => button(`Bookmark, ${name}`).first();
  await expect.poll(() => rows().count()).toBe(20);
  // End brings the last rows into sight, where deleting one pulls others down.
  await bookmark("29.pdf").press("End");
  await button("More, 26.pdf").first().press("Enter");
  await button("Delete from Device").press("Enter");
  await button("Delete").press("Enter");
  await expect.poll(() => rows().count()).toBe(19);
  await page.evaluate(() => {
    stage.appRouter.taps.reactionTime = 60_000;
  });
  // A list can't stay scrolled beyond its end: the rows above the gap have come down, those below stay.
  for (const name of ["25.pdf", "27.pdf", "28.pdf"]) await bookmark(name).click();
  await button("Bookmark").last().click();
  // 25.pdf is missing: it had just come to the place of 26.pdf, so its tap was dropped.
  await expectNames("27.pdf", "28.pdf");
  await bookmark("27.pdf").click();
  await expectNames("28.pdf");
  // 28.pdf has moved up to the place of 27.pdf and the minute isn't over, but the user's own tap
  // made that row go, so this one counts.
  await bookmark("28.pdf").click();
  await expectNames();
});

async function swipe([x, y]: [number, number], [toX, toY]: [number, number]): Promise<void> {
  const session = await page.context().newCDPSession(page);
  const steps = 10;
  for (let step = 0; step <= steps; step++) {
    // Ten steps make 11 points: on the way from 300 to 20, step 5 is at 300 - 280 * 0.5 = 160.
    const part = step / steps;
    const touchPoints = [{ x: x + (toX - x) * part, y: y + (toY - y) * part }];
    const type = step === 0 ? "touchStart" : "touchMove";
    await session.send("Input.dispatchTouchEvent", { type, touchPoints });
  }
  // touchEnd takes no points, as no finger is left.
  await session.send("Input.dispatchTouchEvent", { type: "touchEnd", touchPoints: [] });
}
