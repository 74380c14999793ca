/*
 * Runs the PDF editor from opening a file to the saved result, in a browser against an application
 * that the tests share. A test writes a PDF into the application's storage, opens it in a page of
 * its own, places or marks something, saves, and then often reads the file back from the disk to
 * check its text, its ink or its raw bytes. Many tests aim at bad timing: they hold back worker
 * calls, block the page or send input without waiting, so the order of their steps is part of what
 * they check. Because the storage is shared too, each test uses a file name of its own.
 */
import { readdirSync, readFileSync, rmSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { buildFile } from "../../../../tools/testing/build-file.ts";
import { makePdf, writeInto } from "../../../../tools/testing/files.ts";
import { fingersOn } from "../../../../tools/testing/fingers-on.ts";
import { makePng } from "../../../../tools/testing/make-png.ts";
import { findFaults } from "../../../../tools/testing/qpdf.ts";
import { type Picture, RenderedFile } from "../../../../tools/testing/renderer.ts";
import { untilSeen } from "../../../../tools/testing/until-seen.ts";
import { type Application, launchWith, startApplication } from "../application.ts";

let application: Application;

beforeAll(async () => {
  application = await startApplication();
});
afterAll(() => application.close());

/** Seen upright, the page is 400 wide and 300 high. */
const turned = buildFile([
  "<</Type/Catalog/Pages 2 0 R>>",
  "<</Type/Pages/Kids[3 0 R]/Count 1>>",
  "<</Type/Page/Parent 2 0 R/MediaBox[0 0 330 430]/CropBox[10 20 310 420]/Rotate 90>>",
]);

const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });
/**
 * What was placed last has this frame while it is selected. Tests read its place on the screen
 * from it, and take its absence as a sign that nothing is selected.
 */
const frame = (page: Page) => page.locator("[data-frame]");

/** Opens the tools that add something, and waits until the pages show at once what is placed on them. */
async function startAdding(page: Page): Promise<void> {
  await button(page, "Edit PDF").click();
  await button(page, "Add").click();
  // The reader stays below the editor with a main element of its own, so the last one is meant.
  // Being attached is enough, since a layer without any size would never count as visible.
  const layer = page.getByRole("main").last().locator("[class*=_points_]").first();
  await layer.waitFor({ state: "attached" });
}

async function edit(name: string): Promise<Page> {
  // The file is there before the page opens, so that the list can show it.
  writeInto(application.storage, name, turned);
  const page = await application.open();
  await page.getByRole("tabpanel", { name: "All" }).getByText(name).click();
  await startAdding(page);
  return page;
}

/** Writes the text that a tool asks for. */
async function write(page: Page, name: string, text: string): Promise<void> {
  await page.getByRole("textbox", { name }).fill(text);
  await page.keyboard.press("Enter");
  // The caller may measure or click next, and the dialog would still be in the way.
  await page.getByRole("dialog").waitFor({ state: "detached" });
}

/** Has workers get none of the calls for a task until the returned function is called. */
async function holdTask(page: Page, name: string): Promise<() => Promise<void>> {
  const release = await page.evaluateHandle((held) => {
    const { postMessage } = Worker.prototype;
    const calls: (() => void)[] = [];
    Worker.prototype.postMessage = function (message: { name: string }, transfer?: unknown) {
      // The arrow function keeps the worker and the arguments of this call, so that it can be made
      // later just as it was meant, including what it transfers.
      const post = () => postMessage.call(this, message, transfer as StructuredSerializeOptions);
      if (message.name === held) calls.push(post);
      else post();
    };
    return () => {
      // The original comes back first, so calls made from now on go straight through. Those held
      // are then posted in the order in which they came.
      Worker.prototype.postMessage = postMessage;
      for (const post of calls) post();
    };
  }, name);
  return () => release.evaluate((go) => go());
}

async function drag(page: Page, x: number, y: number, toX: number, toY: number): Promise<void> {
  await page.mouse.move(x, y);
  await page.mouse.down();
  // Several moves between press and release make it look like a hand. A single jump would give the
  // page only one position to follow.
  await page.mouse.move(toX, toY, { steps: 5 });
  await page.mouse.up();
}

/** The sides of all that is not white, from 0 to 1. */
function findInk({ width, height, pixels }: Picture): number[] {
  const places = Array.from({ length: width * height }, (_, index) => index).filter(
    (index) => pixels[4 * index] < 160,
  );
  // An index is turned into its column and row: in a picture 400 wide, 805 is column 5 of row 2.
  const [columns, rows] = [places.map((i) => i % width), places.map((i) => Math.floor(i / width))];
  const sides = (all: number[], length: number) => {
    // The reduce avoids passing a huge number of places as arguments to Math.min. Adding 1 to the
    // last gives its far edge: columns 10 to 19 of 100 become 0.1 and 0.2. Without ink the first
    // side comes out behind the second.
    const [first, last] = all.reduce(([a, b], c) => [Math.min(a, c), Math.max(b, c)], [length, 0]);
    return [first / length, (last + 1) / length];
  };
  return [...sides(columns, width), ...sides(rows, height)];
}

test("a picture keeps its proportions, and lies in the file where a hand has put it", async () => {
  const page = await edit("letter.pdf");
  const pick = async (name: string, data: Uint8Array) => {
    // The waiting begins before the click, as the event would otherwise be missed.
    const chooser = page.waitForEvent("filechooser");
    await button(page, "Add image").click();
    const path = writeInto(application.storage, name, data);
    expect(await (await chooser).element().getAttribute("accept")).toContain("image/webp");
    await (await chooser).setFiles(path);
    return path;
  };
  // A PDF under the name of a picture has to be refused because of its contents, and the next
  // choice must work all the same.
  await pick("letter.png", turned);
  await page.getByText("This file can't be shown. It is damaged").waitFor();
  // All 800 samples are 0, a black area of 40 by 20, which findInk can tell from the paper.
  const black = { width: 40, height: 20, bitDepth: 8, colorType: 0, samples: Array(800).fill(0) };
  const logo = await pick("logo.png", makePng(black));
  const start = (await frame(page).boundingBox())!;
  // The document doesn't need it any more.
  rmSync(logo);
  expect(start.width / start.height).toBeCloseTo(2);

  // A mouse also moves what was let go of.
  await page.mouse.click(start.x + 50, start.y + 120);
  await frame(page).waitFor({ state: "detached" });
  await drag(page, start.x + 50, start.y + 25, start.x + 90, start.y + 5);
  const { x, y, width, height } = (await frame(page).boundingBox())!;
  // The drag goes from 50, 25 to 90, 5, which is 40 to the right and 20 up.
  expect([x, y]).toEqual([start.x + 40, start.y - 20]);
  // The handle is gripped a little outside the frame. Pulled by 40 and 20, along the diagonal, the
  // picture grows from 100 by 50 to 140 by 70.
  const corner = [x + width + 8, y + height + 8] as const;
  await drag(page, ...corner, corner[0] + 40, corner[1] + 20);
  const placed = (await frame(page).boundingBox())!;
  expect([placed.x, placed.y, placed.width, placed.height]).toEqual([x, y, 140, 70]);

  const paper = (await page.locator("[data-page]").last().boundingBox())!;
  await button(page, "Save").click();
  await page.getByText("Edit PDF Successfully!").waitFor();
  const file = readFileSync(join(application.storage, "letter.pdf"));
  expect(findFaults(file)).toBe("");
  // Screen positions become parts of the page, in the order in which findInk gives its sides. The
  // page is stored with a rotation, so a picture that was placed without regard to it would have
  // its ink elsewhere.
  const seen = [
    (placed.x - paper.x) / paper.width,
    (placed.x + placed.width - paper.x) / paper.width,
    (placed.y - paper.y) / paper.height,
    (placed.y + placed.height - paper.y) / paper.height,
  ];
  findInk(new RenderedFile(file).render(0)).forEach((side, index) => {
    // On a page 400 by 300 this allows 2.4 across and 1.8 down.
    expect(Math.abs(side - seen[index])).toBeLessThan(0.006);
  });
});

test("nobody leaves without a picture that is still being read", async () => {
  const page = await edit("photo.pdf");
  // The fade of the loading dialog is examined below, and needs animations to be on.
  await page.emulateMedia({ reducedMotion: "no-preference" });
  const reading = await page.evaluateHandle(() => {
    const reading = { release() {} };
    // Reading a file now ends only when release() is called. File inherits arrayBuffer from Blob,
    // so the real one can still be reached there.
    File.prototype.arrayBuffer = function () {
      return new Promise((resolve) => {
        reading.release = () => resolve(Blob.prototype.arrayBuffer.call(this));
      });
    };
    return reading;
  });
  const chooser = page.waitForEvent("filechooser");
  await button(page, "Add image").click();
  const dot = { width: 1, height: 1, bitDepth: 8, colorType: 0, samples: [0] };
  await (await chooser).setFiles(writeInto(application.storage, "dot.png", makePng(dot)));
  // Most are read before there is anything to see.
  const loading = page.getByRole("dialog", { name: "Loading" });
  const seen = await loading.evaluate((dialog) => {
    const overlay = dialog.closest<HTMLElement>("[class*=_overlay_]")!;
    // From its beginning, which may be long ago.
    for (const animation of ["none", ""]) {
      overlay.style.animation = animation;
      // Asking for the animations makes the browser apply the style at once. Without that, "none"
      // and the return from it would fall together, and the animation wouldn't start anew.
      overlay.getAnimations();
    }
    const [appearing] = overlay.getAnimations();
    return [300, 500].map((time) => {
      // The time is set instead of waited for, so a slow machine can't change the result: nothing
      // is seen yet at 300 ms, and all of it at 500.
      appearing.currentTime = time;
      return getComputedStyle(overlay).opacity;
    });
  });
  expect(seen).toEqual(["0", "1"]);
  // Going back must not end the editor while the picture is on its way. Once it has been read, its
  // frame appears and it can be saved.
  await page.goBack();
  await reading.evaluate((reading) => reading.release());
  await frame(page).waitFor();
  await button(page, "Save").click();
  await page.getByText("Edit PDF Successfully!").waitFor();
});

test("a save counts also where no browser says that its chooser was closed", async () => {
  const page = await edit("closed.pdf");
  await button(page, "Add text").click();
  await page.getByRole("textbox", { name: "Add text" }).fill("5 June");
  await page.keyboard.press("Enter");
  const chooser = page.waitForEvent("filechooser");
  await button(page, "Add image").click();
  // The chooser is neither answered nor cancelled, so the page is told nothing about it. The save
  // has to go through nevertheless.
  await chooser;
  await button(page, "Save").click();
  await page.getByText("Edit PDF Successfully!").waitFor();
});

test("nothing is written before the check, and what could not be written is still there", async () => {
  const page = await edit("lease.pdf");
  await button(page, "Add text").click();
  await page.getByRole("textbox", { name: "Add text" }).waitFor();
  await page.goBack();
  // Nothing was typed.
  await page.getByRole("heading", { name: "Edit PDF" }).waitFor();
  await button(page, "Add text").click();
  await page.getByRole("textbox", { name: "Add text" }).fill("5 June");
  // The question has to be awaited before the reload that brings it up.
  const asked = page.waitForEvent("dialog");
  // The reload can't finish while the question is open, so it isn't awaited here. Its failure
  // after a second is caught at once and turned into a word that can be compared.
  const reload = page.reload({ timeout: 1000 }).catch(() => "stayed");
  await (await asked).dismiss();
  expect(await reload).toBe("stayed");
  // Enter completes the text that was begun before the reload, which shows that staying has kept
  // the dialog and what was typed.
  await page.keyboard.press("Enter");
  const text = page.locator("[data-page] text");
  await expect.poll(() => text.allTextContents()).toEqual(["5 June"]);

  await page.goBack();
  // Back asks first, because there is something to lose by now. Cancel stays in the editor.
  await button(page, "Cancel").click();
  // Requests for files fail from here on, as if the application had ended. The file must then be
  // the same byte for byte.
  await page.route("**/files?*", (route) => route.abort());
  await button(page, "Save").click();
  await page.getByText("Paperlon is no longer running").waitFor();
  const path = join(application.storage, "lease.pdf");
  expect(readFileSync(path).equals(turned)).toBe(true);
  await page.unroute("**/files?*");

  // The text outlives the failed save, so the second one can write it without anything being typed
  // again.
  expect(await text.allTextContents()).toEqual(["5 June"]);
  await button(page, "Save").click();
  await page.getByText("Edit PDF Successfully!").waitFor();
  expect(readFileSync(path).length).toBeGreaterThan(turned.length);
});

test("a text is asked of nobody who has left the editor before its page is read", async () => {
  writeInto(application.storage, "left.pdf", turned);
  const page = await application.open();
  await page.getByRole("tabpanel", { name: "All" }).getByText("left.pdf").click();
  await page.getByText("1/1", { exact: true }).waitFor();
  // The editor has to learn the page's rotation before it asks for a text. Holding that call
  // leaves time to go away in between.
  const release = await holdTask(page, "getRotation");
  await button(page, "Edit PDF").click();
  await button(page, "Add").click();
  await button(page, "Add text").click();
  await page.goBack();
  await release();
  await button(page, "Add text").waitFor({ state: "detached" });
  // Nothing covers the reader.
  await button(page, "Edit PDF").click();
});

test("what waits for its page is overtaken by no save, and comes where people are by then", async () => {
  writeInto(application.storage, "long.pdf", makePdf(Array(30).fill("A page")));
  const page = await application.open();
  await page.getByRole("tabpanel", { name: "All" }).getByText("long.pdf").click();
  await startAdding(page);
  await button(page, "Add text").click();
  await write(page, "Add text", "The beginning");
  // The first text was placed normally. From here on, a text waits for the rotation of its page.
  const release = await holdTask(page, "getRotation");
  const scrollTo = async (pageNumber: number, distance: number) => {
    await page.mouse.move(180, 300);
    await page.mouse.wheel(0, distance);
    const paper = page
      .getByRole("main")
      .last()
      .getByRole("region", { name: `${pageNumber}/30` });
    // A page that isn't laid out has no box and counts as far away, so the poll goes on instead of
    // failing.
    const distanceToTop = async () => Math.abs((await paper.boundingBox())?.y ?? 1e5);
    await expect.poll(distanceToTop).toBeLessThan(600);
  };
  await scrollTo(30, 1e5);
  await button(page, "Add text").click();
  // This save comes while the second text still waits. It must not finish without it, which is why
  // the dialog for that text can still appear after the release.
  await button(page, "Save").click();
  await scrollTo(1, -1e5);
  await release();
  await write(page, "Add text", "The rest");
  await button(page, "Save").click();
  await page.getByText("Edit PDF Successfully!").waitFor();
  const file = new RenderedFile(readFileSync(join(application.storage, "long.pdf")));
  // The text was asked for at page 30, but people were back at page 1 when the rotation came, so
  // it belongs there.
  expect(file.text(0)).toContain("The rest");
});

test("what somebody else writes meanwhile takes away neither a chosen signature nor a typed text", async () => {
  const page = await edit("shared.pdf");
  /** Returns once the reader and the editor above it show the file as others have left it. */
  const writeElsewhere = async (text: string) => {
    writeInto(application.storage, "shared.pdf", makePdf([text]));
    await page.evaluate(() => document.dispatchEvent(new Event("visibilitychange")));
    // Two places show the new text: the reader and the editor. Waiting for both makes sure that
    // the old document is gone before the test goes on.
    await expect.poll(() => page.getByText(text, { exact: true }).count()).toBe(2);
  };
  await button(page, "Add text").click();
  const field = page.getByRole("textbox", { name: "Add text" });
  await field.fill("5 J");
  await writeElsewhere("Theirs");
  // The rest goes to whatever has the focus. "5 June" comes out only if the field has kept both
  // its focus and the "5 J" through the change of the file.
  await page.keyboard.type("une");
  await page.keyboard.press("Enter");
  await expect.poll(() => page.locator("[data-page] text").allTextContents()).toEqual(["5 June"]);
  await button(page, "Undo").click();

  await button(page, "Back").last().click();
  await button(page, "Sign").click();
  const pad = await untilSeen(page.getByRole("img", { name: "Signature", exact: true }));
  await drag(page, pad.x + 50, pad.y + 50, pad.x + 100, pad.y + 200);
  // The stroke is drawn but not yet confirmed when the file changes below the pad, and Done must
  // still place it.
  await writeElsewhere("Theirs, changed");
  await button(page, "Done").click();
  await frame(page).waitFor();
  await button(page, "Save").click();
  await page.getByText("Edit PDF Successfully!").waitFor();
  const names = readdirSync(application.storage).filter((name) => name.startsWith("shared"));
  // A second file beside it would mean that the save had gone to a copy. It has to go into the
  // version that the others wrote, whose text is checked next.
  expect(names).toEqual(["shared.pdf"]);
  const file = new RenderedFile(readFileSync(join(application.storage, "shared.pdf")));
  expect(file.text(0)).toContain("Theirs, changed");
});

test("the editor begins at the lines that were being read, and places things in sight", async () => {
  writeInto(application.storage, "book.pdf", makePdf(["One", "Two", "Three", "Four", "Five"]));
  const page = await application.open();
  await page.getByRole("tabpanel", { name: "All" }).getByText("book.pdf").click();
  await page.getByText("1/5", { exact: true }).waitFor();
  // Its bar leaves the end in sight, where signatures go.
  await page.keyboard.press("End");
  const last = page.getByRole("region", { name: "5/5" });
  // Shows the bars.
  await last.click();
  await button(page, "Edit PDF").click();
  // The end counts as covered while the page has no box, or while it reaches below the upper edge
  // of the Add button.
  const isEndCovered = async () => {
    const { y } = (await button(page, "Add").boundingBox())!;
    const end = await last.boundingBox();
    return !end || end.y + end.height > y;
  };
  await expect.poll(isEndCovered).toBe(false);
  await page.goBack();
  await button(page, "Add").waitFor({ state: "detached" });

  // That of the editor once it is open.
  const third = page.getByRole("main").last().getByRole("region", { name: "3/5" });
  await button(page, "Page").click();
  await page.getByRole("textbox", { name: "Page number" }).fill("3");
  await page.keyboard.press("Enter");
  await third.waitFor();
  await third.click();
  const { y } = (await third.boundingBox())!;
  await button(page, "Edit PDF").click();
  await button(page, "Add").waitFor();
  const findTop = async () => (await third.boundingBox())?.y ?? 0;
  // A precision of -0.5 allows about 1.6 pixels of difference, half of 10 to the power of 0.5.
  await expect.poll(findTop).toBeCloseTo(y, -0.5);

  // The end of the page before is still seen.
  await page.mouse.move(180, 400);
  // The pages move down by 80, so the end of page 2 comes into view above page 3. The text must
  // still land on page 3 and not on that remainder, which is what the last comparison checks.
  await page.mouse.wheel(0, -80);
  await expect.poll(findTop).toBeGreaterThan(y + 70);
  await button(page, "Add").click();
  await button(page, "Add text").click();
  await page.getByRole("textbox", { name: "Add text" }).fill("5 June");
  await page.keyboard.press("Enter");
  expect((await frame(page).boundingBox())!.y).toBeGreaterThan(await findTop());
});

test("a selected text is marked at once, also while the pages move", async () => {
  writeInto(application.storage, "read.pdf", makePdf(["One", "Two", "Three", "Four", "Five"]));
  const page = await application.open({ hasTouch: true });
  await page.getByRole("tabpanel", { name: "All" }).getByText("read.pdf").click();
  await page.getByText("1/5", { exact: true }).waitFor();
  await button(page, "Edit PDF").click();
  await button(page, "Text Style").click();
  await button(page, "Highlight").click();
  const paper = page.getByRole("main").last().getByRole("region", { name: "1/5" });
  await paper.getByText("One").waitFor({ state: "attached" });
  const { x, y } = (await paper.boundingBox())!;
  // The text begins where the page's margins end.
  await drag(page, x + 24, y + 32, x + 60, y + 32);
  let step = 10;
  // Each poll moves the pages by 10, up and down in turn, so they never rest while the mark is
  // awaited. Undo becomes available as soon as there is one.
  const scroll = async () => {
    step = -step;
    await page.mouse.wheel(0, step);
    return button(page, "Undo").getAttribute("aria-disabled");
  };
  await expect.poll(scroll, { interval: 50 }).toBe("false");

  const select = async () => {
    // The place is measured each time, as the scrolling above may have left the page 10 pixels
    // off.
    const { x, y } = (await paper.boundingBox())!;
    await drag(page, x + 24, y + 32, x + 60, y + 32);
  };
  await button(page, "Underline").click();
  await select();
  await select();
  await button(page, "Strike").click();
  // A finger that stays down is needed for a long press, and page.touchscreen.tap lifts it at
  // once.
  const input = await page.context().newCDPSession(page);
  const { x: left, y: top } = (await paper.boundingBox())!;
  const touchPoints = [{ x: left + 30, y: top + 32 }];
  const undo = [() => button(page, "Undo").click(), () => page.keyboard.press("Control+z")];
  // Three long presses each strike out the word. The first is undone by the button, the second by
  // the keys, and the third is saved. If a mark came only some time after the finger was lifted,
  // the undo would take back an underline instead, and the list below would differ.
  for (const goOn of [...undo, () => button(page, "Save").click()]) {
    await input.send("Input.dispatchTouchEvent", { type: "touchStart", touchPoints });
    await paper.locator("[class*=_right_]").last().waitFor();
    await input.send("Input.dispatchTouchEvent", { type: "touchEnd", touchPoints: [] });
    await goOn();
  }
  await page.getByText("Edit PDF Successfully!").waitFor();
  // Read as latin1, each byte becomes one character, so the binary parts of the file can't disturb
  // the search.
  const file = readFileSync(join(application.storage, "read.pdf"), "latin1");
  const kinds = file.matchAll(/\/Subtype ?\/(Highlight|Underline|StrikeOut)/g);
  expect(Array.from(kinds, ([, kind]) => kind)).toEqual([
    "Highlight",
    "Underline",
    "Underline",
    "StrikeOut",
  ]);
});

test("texts that a mouse selects in a row are all marked, also on a busy page", async () => {
  writeInto(application.storage, "busy.pdf", makePdf(["One two three four"]));
  const page = await application.open();
  await page.getByRole("tabpanel", { name: "All" }).getByText("busy.pdf").click();
  await button(page, "Edit PDF").click();
  await button(page, "Text Style").click();
  await button(page, "Highlight").click();
  const paper = page.getByRole("main").last().getByRole("region", { name: "1/1" });
  await paper.getByText("One").waitFor({ state: "attached" });
  // The tool's panel moves the page.
  const { x, y } = await untilSeen(paper);
  const input = await page.context().newCDPSession(page);
  // The page's thread is kept busy for 400 ms and not awaited, so that the input below arrives
  // while nothing can respond to it.
  const work = page.evaluate(() => {
    for (const end = performance.now() + 400; performance.now() < end; );
  });
  // Two selections of three events each, from 24 to 54 and from 64 to 94. Not waiting between them
  // lets the second begin before the page has dealt with the first.
  const events = [24, 64].flatMap((start) =>
    (["mousePressed", "mouseMoved", "mouseReleased"] as const).map((type) => {
      const place = { x: x + start + (type === "mousePressed" ? 0 : 30), y: y + 32 };
      const held = { button: "left", buttons: 1, clickCount: 1 } as const;
      return input.send("Input.dispatchMouseEvent", { type, ...place, ...held });
    }),
  );
  await Promise.all([work, ...events]);
  await expect.poll(() => paper.locator("svg[class*=_mark_]").count()).toBe(2);
});

test("a locked document opens from the result without its password", async () => {
  writeInto(application.storage, "locked.pdf", makePdf(["One"], "secret"));
  const page = await application.open();
  await page.getByRole("tabpanel", { name: "All" }).getByText("locked.pdf").click();
  await page.getByRole("textbox", { name: "Password" }).fill("secret");
  await button(page, "Confirm").click();
  await page.getByText("1/1", { exact: true }).waitFor();
  await startAdding(page);
  await button(page, "Add text").click();
  await page.getByRole("textbox", { name: "Add text" }).fill("5 June");
  await page.keyboard.press("Enter");
  await button(page, "Save").click();
  // The password was given once, for the reader. If opening the result asked for it again, the
  // page count below would not appear.
  await button(page, "Open").click();
  // The screen below goes with the result.
  await page.getByText("1/1", { exact: true }).last().waitFor();
});

test("a double tap on a group of tools starts none of them", async () => {
  const page = await edit("taps.pdf");
  // The tools for adding are open after edit(), so this returns to the groups, where Add is.
  await button(page, "Back").last().click();
  await page.evaluate(() => {
    stage.appRouter.taps.reactionTime = 60_000;
  });
  const { x, y } = await untilSeen(button(page, "Add"));
  // The first click opens the group, whose tools take the place of its button. The second falls on
  // the same spot and must not start the tool that is there by then.
  await page.mouse.dblclick(x + 50, y + 20);
  await button(page, "Add text").waitFor();
  expect(await frame(page).count()).toBe(0);
});

test("keys move what was just placed, and make it larger", async () => {
  const page = await edit("keys.pdf");
  // The focus stays with the tools when others take their place.
  for (const name of ["Back", "Add"]) await button(page, name).last().press("Enter");
  expect(await page.locator("footer :focus").count()).toBe(1);
  await button(page, "Add text").press("Enter");
  await page.getByRole("textbox", { name: "Add text" }).fill("5 June");
  await page.keyboard.press("Enter");
  const place = async () => (await frame(page).boundingBox())!;
  const { x, y, height } = await place();
  await expect.poll(() => page.locator(":focus-visible").getAttribute("aria-label")).toBe("5 June");
  for (const key of ["ArrowRight", "ArrowRight", "ArrowUp"]) await page.keyboard.press(key);
  // One press is a step of 8: two to the right make 16, and one upwards makes -8.
  expect(await place()).toMatchObject({ x: x + 16, y: y - 8, height });
  await page.keyboard.press("Shift+ArrowDown");
  expect((await place()).height).toBeGreaterThan(height);
  // The word has four letters, so this undoes four times: three moves and one change of size. The
  // text itself stays, since placing it was an earlier step.
  for (const _ of "back") await page.keyboard.press("Control+Z");
  expect(await place()).toMatchObject({ x, y, height });
  // In a window these lead back.
  await page.keyboard.press("Alt+ArrowLeft");
  expect(await place()).toMatchObject({ x, y, height });
});

test("a text is seen above the keyboard while it is typed, and a document from outside gets it in a new file", async () => {
  const page = await application.open({ isMobile: true, hasTouch: true });
  // The bytes are spread into a plain array, because they are handed over to the page.
  const bytes = [...makePdf(["A lease"])];
  await launchWith(page, { name: "outside.pdf", lastModified: 1e12, bytes });
  await startAdding(page);
  await button(page, "Add text").click();
  await page.getByRole("textbox", { name: "Add text" }).fill("5 June");
  await page.evaluate(() => {
    // No real keyboard opens here. A smaller visual viewport and its resize event are what the
    // page would notice of one.
    Object.defineProperty(visualViewport, "height", { value: 480 });
    visualViewport!.dispatchEvent(new Event("resize"));
  });
  const sheet = page.getByRole("dialog");
  const bottom = async () => {
    const { y, height } = (await sheet.boundingBox())!;
    return y + height;
  };
  await expect.poll(bottom).toBeLessThanOrEqual(480);
  // The gap between the lower edge of the text and the upper edge of the sheet. Below zero, the
  // sheet would hide what is being typed.
  const room = async () => {
    const { y, height } = (await frame(page).boundingBox())!;
    return (await sheet.boundingBox())!.y - y - height;
  };
  await expect.poll(room).toBeGreaterThan(0);

  await page.keyboard.press("Enter");
  await sheet.waitFor({ state: "detached" });
  // Fingers need no ring around what keys would move.
  await page.locator(":focus:not(:focus-visible)").waitFor();
  const { x, y, width } = (await frame(page).boundingBox())!;
  const input = await page.context().newCDPSession(page);
  // One finger grips the text 10 below its upper edge and drags it down in two steps, by 30 and
  // then by 90.
  for (const [type, distance] of [
    ["touchStart", 0],
    ["touchMove", 30],
    ["touchMove", 90],
    ["touchEnd", 0],
  ] as const) {
    const touchPoints = [{ x: x + width / 2, y: y + 10 + distance }];
    await input.send("Input.dispatchTouchEvent", {
      type,
      touchPoints: type === "touchEnd" ? [] : touchPoints,
    });
  }
  // The browser doesn't take it for the end of that movement.
  await button(page, "Save").tap();
  await page.getByText("Edit PDF Successfully!").waitFor();
  // The document came from outside the storage, so the text is looked for in a new file under
  // Download.
  const file = readFileSync(join(application.storage, "Download/outside.pdf"));
  expect(new RenderedFile(file).text(0)).toContain("5 June");
});

test("a text is seen while it is typed also on a page that comes late", async () => {
  writeInto(application.storage, "scan.pdf", makePdf(["A scan"]));
  // As high as what a phone's keyboard leaves.
  const page = await application.open({ viewport: { width: 360, height: 480 } });
  await page.getByRole("tabpanel", { name: "All" }).getByText("scan.pdf").click();
  await page.locator("[data-page] canvas").first().waitFor();
  // Without this task the editor can't show its page, so the text is typed before there is
  // anywhere to place it.
  const release = await holdTask(page, "show");
  // These are the steps of startAdding without its wait, as here the page is meant to be late.
  await button(page, "Edit PDF").click();
  await button(page, "Add").click();
  await button(page, "Add text").click();
  await page.getByRole("textbox", { name: "Add text" }).fill("5 June");
  expect(await frame(page).count()).toBe(0);
  await release();
  await frame(page).waitFor();
  const sheet = page.getByRole("dialog");
  const room = async () => {
    const { y, height } = (await frame(page).boundingBox())!;
    return (await sheet.boundingBox())!.y - y - height;
  };
  // The screen is only 480 high, so the pages have to be moved for the text to be seen above the
  // sheet once it arrives.
  await expect.poll(room).toBeGreaterThan(0);
  // The late page must not take the focus from the field. Only after Enter does it pass to the
  // text that was placed.
  expect(await page.locator(":focus").getAttribute("placeholder")).toBe("Add text");
  await page.keyboard.press("Enter");
  await expect.poll(() => page.locator(":focus").getAttribute("aria-label")).toBe("5 June");
});

test("a long text follows the hand that makes it larger than its page", async () => {
  const page = await edit("terms.pdf");
  await button(page, "Add text").click();
  await write(page, "Add text", "All of the terms apply. ".repeat(5));
  await page.evaluate(() => {
    // Calls are counted on the body and passed on unchanged, so the text is laid out as usual.
    // Only those made in the page itself are counted, as a worker has a prototype of its own.
    const { measureText } = OffscreenCanvasRenderingContext2D.prototype;
    OffscreenCanvasRenderingContext2D.prototype.measureText = function (text) {
      document.body.dataset.measured = `${Number(document.body.dataset.measured ?? 0) + 1}`;
      return measureText.call(this, text);
    };
  });
  const before = (await frame(page).boundingBox())!;
  const corner = (await page.locator("[data-corner]").boundingBox())!;
  await page.mouse.move(corner.x + 20, corner.y + 20);
  await page.mouse.down();
  // One jump of 200 asks for far more than the page has room for.
  await page.mouse.move(corner.x + 20, corner.y + 220);
  // Measured before the button is let go, because the text has to grow during the movement and not
  // just at its end.
  const after = (await frame(page).boundingBox())!;
  await page.mouse.up();
  expect(after.height).toBeGreaterThan(before.height);
  // Some for each size that was tried.
  expect(await page.evaluate(() => Number(document.body.dataset.measured))).toBeLessThan(1500);
});

test("what the wheel has turned is one step, also for who goes on at once", async () => {
  const page = await edit("draft.pdf");
  await button(page, "Watermark").click();
  await write(page, "Watermark content", "Draft");
  const text = frame(page).getByRole("button", { name: "Draft" });
  // The angle is read from the element's own style, where "-40deg" gives -40, so it is the one
  // that was set and not one in the middle of a transition.
  const angle = () => frame(page).evaluate((element) => Number.parseFloat(element.style.rotate));
  const start = await angle();
  const turn = async () => {
    await text.hover();
    // Until it is level.
    await page.mouse.wheel(0, 800);
    // Turning the wheel by 800 adds 40 degrees, which makes the text level.
    await expect.poll(angle).toBeCloseTo(start + 40);
  };
  // The drag comes straight after the wheel. The first undo may take back only the drag and leaves
  // the text level; the second takes back the whole turn.
  const drop = async () => {
    const { x, y, width, height } = (await text.boundingBox())!;
    const [middle, centre] = [x + width / 2, y + height / 2];
    await drag(page, middle, centre, middle + 20, centre);
    await button(page, "Undo").click();
    expect(await angle()).toBeCloseTo(start + 40);
    await button(page, "Undo").click();
  };
  const remove = async () => {
    await frame(page).getByRole("button", { name: "Delete" }).click();
    // Longer than a wheel takes to count as still.
    await page.waitForTimeout(500);
    expect(await page.locator("[data-page] text").count()).toBe(0);
    await button(page, "Undo").click();
    // The text returns without a frame, and the angle is read from the frame, so it has to be
    // selected again.
    await page.getByRole("button", { name: "Draft" }).click();
    expect(await angle()).toBeCloseTo(start + 40);
    await button(page, "Undo").click();
  };
  const press = () => page.keyboard.press("Control+z");
  const click = () => button(page, "Undo").click();
  // Each way begins where the one before has ended, so a step too many or too few would show in
  // the next one as well.
  for (const takeBack of [press, click, drop, remove]) {
    await turn();
    await takeBack();
    expect(await angle()).toBe(start);
  }

  // Nothing is awaited between the wheel and the save, so the file must already contain the turned
  // text.
  await turn();
  await button(page, "Save").click();
  await page.getByText("Edit PDF Successfully!").waitFor();
  const file = new RenderedFile(readFileSync(join(application.storage, "draft.pdf")));
  const [left, right, top, bottom] = findInk(file.render(0));
  // A level word is much wider than high: 200 by 50 on this page is 0.5 by 0.17. Slanted by 40
  // degrees, it would take up about 0.46 by 0.56, and fail.
  expect(bottom - top).toBeLessThan((right - left) / 1.5);
});

test("two fingers go on with a watermark where one has left it", async () => {
  const page = await edit("moved.pdf");
  await button(page, "Watermark").click();
  await write(page, "Watermark content", "Draft");
  const top = async () => (await untilSeen(frame(page))).y;
  const start = await top();
  const { x, y, width, height } = (await frame(page).boundingBox())!;
  const [middle, centre] = [x + width / 2, y + height / 2];
  const touch = fingersOn(await page.context().newCDPSession(page));
  await touch("touchStart", [middle, centre]);
  for (const distance of [20, 60]) await touch("touchMove", [middle, centre + distance]);
  const first = [middle, centre + 60] as const;
  // The second finger joins while the first is still down, 60 below where it began.
  await touch("touchStart", first, [middle + 40, centre + 60]);
  // One pixel is enough to begin the movement of two fingers. If that started from the place
  // before the first drag, the text would jump back by nearly 60, and the last comparison would
  // fail.
  await touch("touchMove", first, [middle + 40, centre + 61]);
  await touch("touchEnd");
  expect((await top()) - start).toBeGreaterThan(50);
});

test("who presses Enter twice below a signature loses nothing that was placed before", async () => {
  const page = await edit("twice.pdf");
  await button(page, "Add text").click();
  await page.getByRole("textbox", { name: "Add text" }).fill("5 June");
  await page.keyboard.press("Enter");
  // The pad is opened through the router, with the text already placed below it. Because of void,
  // the call doesn't wait for the pad to be closed.
  await page.evaluate(() => void stage.appRouter.push("SignaturePadRoute"));
  const pad = page.getByRole("img", { name: "Signature", exact: true });
  const { x, y } = await untilSeen(pad);
  await drag(page, x + 50, y + 50, x + 150, y + 150);
  await button(page, "Done").focus();
  const input = await page.context().newCDPSession(page);
  const work = page.evaluate(() => {
    for (const end = performance.now() + 400; performance.now() < end; );
  });
  // Both presses are sent while the page is blocked, so the second one is already waiting when
  // Done responds to the first. The text makes each keyDown a typed Enter, which presses a button.
  const keys = (["keyDown", "keyUp", "keyDown", "keyUp"] as const).map((type) =>
    input.send("Input.dispatchKeyEvent", { type, key: "Enter", text: "\r" }),
  );
  await Promise.all([work, ...keys]);
  await pad.waitFor({ state: "detached" });
  // If the second Enter had closed more than the pad, the editor and its text would be gone, and
  // there would be nothing to save here.
  await button(page, "Save").click();
  await page.getByText("Edit PDF Successfully!").waitFor();
});
