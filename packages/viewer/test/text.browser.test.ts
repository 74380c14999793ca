/*
 * Tries text in a real browser: searching, selecting by finger and mouse, copying, marking and
 * what a screen reader gets. The tests share one server and browser through `tabs`, and their tabs
 * are closed after each test. Most steps go the same way: `makePage` builds a small PDF, `show`
 * opens it, `findText` searches for a word to learn where it stands on the screen, and touches or
 * the mouse go to that place. What the viewer made of them is then polled, since it reacts some
 * time after the input.
 */
import { PdfDocument } from "@paperlon/engine";
import type { Page } from "playwright-core";
import { afterAll, afterEach, beforeAll, expect, test } from "vitest";
import { buildFile, stream } from "../../../tools/testing/build-file.ts";
import { moveLate } from "../../../tools/testing/late-finger.ts";
import type { ViewerPage } from "./page/main.tsx";
import { saveDocument, storage, takePicture, ViewerTabs } from "./start-viewer.ts";

declare const page: ViewerPage;

let tabs: ViewerTabs;

beforeAll(async () => {
  tabs = await ViewerTabs.start();
});
// Where the start failed, `tabs` is still undefined, and the hook must not add an error of its
// own.
afterAll(() => tabs?.end());
afterEach(() => tabs.closeAll());

/** A page with something cut off, and with two red words in two lines of its text, the first a link. */
function makePage(angle: number, left = 100): Uint8Array {
  // The crop box leaves 400 by 600 points to see when `left` is 100, and the text, which begins at
  // x 150, has a margin of 50 points. With `left` at 150 the text begins right at the visible
  // edge.
  const boxes = `/MediaBox[0 0 600 800]/CropBox[${left} 200 500 800]/Rotate ${angle}`;
  // `1 0 0 rg` turns the letters red and `0 g` black again, so the red runs from the end of the
  // first line to the start of the second. `Td` counts from the start of the line before, which
  // puts "quartz" below "my", not below "sphinx".
  const lines = "(my ) Tj 1 0 0 rg (sphinx) Tj 0 -24 Td (quartz) Tj 0 g ( of black) Tj";
  return buildFile([
    "<</Type/Catalog/Pages 2 0 R>>",
    "<</Type/Pages/Kids[3 0 R]/Count 1>>",
    `<</Type/Page/Parent 2 0 R${boxes}/Resources<</Font<</F 5 0 R>>>>/Contents 4 0 R/Annots[6 0 R]>>`,
    stream("", `BT /F 20 Tf 150 650 Td ${lines} ET`),
    "<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>",
    "<</Type/Annot/Subtype/Link/Rect[175 645 245 668]/Border[0 0 0]/A<</S/URI/URI(a.com)>>>>",
  ]);
}

function show(tab: Page, angle = 0): Promise<void> {
  return tabs.show(tab, `text-${angle}.pdf`, makePage(angle));
}

async function measureMarks(tab: Page): Promise<{ readonly red: number; readonly black: number }> {
  // The page can't take a picture of itself, so the picture is taken from outside and handed back
  // in to be measured.
  return tab.evaluate((picture) => page.measureMarks(picture), await takePicture(tab));
}

function selectedLines(tab: Page): Promise<string[]> {
  return tab.evaluate(() => page.controller.getSelectedTextLines().map(({ text }) => text));
}

interface Box {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

function centreOf({ x, y, width, height }: Box): [x: number, y: number] {
  return [x + width / 2, y + height / 2];
}

/** Searches for a text that a document has once, and returns where it is marked. There it can be selected. */
async function findText(tab: Page, text: string): Promise<Box> {
  // The search waits for the page's text to be in the document. "Attached" is enough, as the text
  // needn't be visible.
  await tab.getByText("my sphinx").waitFor({ state: "attached" });
  // `void` keeps the search's result in the page; otherwise `evaluate` would try to send it to the
  // test.
  await tab.evaluate((text) => void page.controller.searchText(text), text);
  const mark = tab.locator("[data-page] path[d^=M]");
  await expect.poll(() => mark.count()).toBe(1);
  // The box counts from the corner of the tab's viewport, so its centre can serve as the place of
  // a touch or a mouse.
  return (await mark.boundingBox())!;
}

test.each([0, 90, 180, 270])(
  "marks what it finds and what a finger selects on a page turned by %i degrees",
  async (angle) => {
    const { tab, touch } = await tabs.openPhone();
    await show(tab, angle);
    // Measured once, before the first zoom and jump; both rounds below jump by this place.
    const { x, y } = await findText(tab, "Sphinx quartz");
    for (const zoom of [1, 2.5]) {
      await tab.evaluate(
        ([value, x, y]) => {
          page.controller.zoomLevel = value;
          page.controller.jumpTo(x, y);
        },
        [zoom, x - 20, y - 200],
      );
      // The phrase is just what `makePage` paints red, while its neighbours "my" and "of black"
      // are black. A mark that slips onto them would bring black into the count.
      await expect.poll(() => measureMarks(tab)).toEqual({ red: 1, black: 0 });

      // One search after the other: the second replaces the first one's marks, so they can't run
      // at the same time.
      const words = [await findText(tab, "sphinx"), await findText(tab, "quartz")];
      await touch("touchStart", centreOf(words[0]));
      // The finger has to rest until the word is selected. A move before that would scroll instead
      // of extending the selection.
      await expect.poll(() => selectedLines(tab)).toEqual(["sphinx"]);
      await touch("touchMove", centreOf(words[1]));
      await touch("touchEnd");
      await expect.poll(() => selectedLines(tab)).toEqual(["sphinx", "quartz"]);
      // At this zoom the letters are sharp only later.
      await expect.poll(() => measureMarks(tab)).toEqual({ red: 1, black: 0 });
      // Marks the whole phrase again, because the next round begins by measuring the marks of both
      // words.
      await findText(tab, "Sphinx quartz");
    }
  },
);

test("selects nothing below a finger that scrolls, also where a busy page hears of it late", async () => {
  const { tab, touch } = await tabs.openPhone();
  await show(tab);
  const word = await findText(tab, "sphinx");
  const hear = await moveLate(tab, 60, 500);
  // Held still, this same press would select "sphinx". Here the finger moves before the viewer
  // hears of it, and so it scrolls.
  await touch("touchStart", centreOf(word));
  await hear();
  expect(await selectedLines(tab)).toEqual([]);
});

test("tells an application what is selected and where, and that it no longer is", async () => {
  const { tab, touch } = await tabs.openPhone();
  await show(tab, 90);
  await tab.evaluate((file) => {
    // Moves the viewer away from the window's corner. The region that is reported must then
    // include these 50 pixels to match the box that the browser gives for the mark.
    document.getElementById("root")!.style.translate = "0 50px";
    page.show({
      file,
      onTextSelectionChanged({ selectedText, globalSelectedRegion: region }) {
        const { x, y, width, height } = region ?? { x: 0, y: 0, width: 0, height: 0 };
        page.events.push(`${selectedText} ${[x, y, width, height].map(Math.round)}`);
      },
    });
  }, `${storage}text-90.pdf`);
  const word = await findText(tab, "sphinx");
  await touch("touchStart", centreOf(word));
  await expect.poll(() => selectedLines(tab)).toEqual(["sphinx"]);
  await touch("touchEnd");
  const { x, y, width, height } = word;
  const selected = `sphinx ${[x, y, width, height].map(Math.round)}`;
  const events = () => tab.evaluate(() => page.events);
  await expect.poll(events).toEqual(["loaded", selected]);
  // What the callback writes when nothing is selected: a text that is undefined, and zeros for the
  // region that is missing.
  const nothing = "undefined 0,0,0,0";
  // It moves away, and is somewhere else when the pages rest.
  await tab.evaluate(() => {
    page.controller.zoomLevel = 2;
  });
  await touch("touchStart", [340, 600]);
  // Should one wait for the other, the pages would rest in between on a busy machine.
  await Promise.all([300, 200, 100, 60, 60].map((x) => touch("touchMove", [x, 600])));
  await touch("touchEnd");
  // The mark is measured only after the fourth event, when the pages rest. A box taken during the
  // movement would be out of date at once.
  await expect.poll(async () => (await events()).length).toBe(4);
  const mark = (await tab.locator("[data-page] path[d^=M]").boundingBox())!;
  const moved = `sphinx ${[mark.x, mark.y, mark.width, mark.height].map(Math.round)}`;
  expect((await events()).slice(2)).toEqual([nothing, moved]);

  await tab.keyboard.press("Escape");
  await expect.poll(events).toEqual(["loaded", selected, nothing, moved, nothing]);

  // The viewer goes while a finger still selects.
  const errors: Error[] = [];
  // Listens before the viewer goes, so that an error thrown in the page while it is taken down is
  // caught too.
  tab.on("pageerror", (error) => errors.push(error));
  await touch("touchStart", centreOf(mark));
  await expect.poll(() => selectedLines(tab)).toEqual(["sphinx"]);
  // The finger is still down here. The application hears once more that nothing is selected.
  await tab.evaluate(() => page.hide());
  await expect.poll(events).toEqual(["loaded", selected, nothing, moved, nothing, nothing]);
  expect(errors).toEqual([]);
});

test("lets a finger select to a line's end and drag both ends, and a tap or Escape end it", async () => {
  const { tab, touch } = await tabs.openPhone();
  await show(tab);
  // Both places are looked up before the first press, because a search ends a selection, as is
  // checked further down.
  const [word, next] = [await findText(tab, "sphinx"), await findText(tab, "of")];
  await tab.evaluate(() => page.controller.searchText("").clear());
  const press = async () => {
    await touch("touchStart", centreOf(word));
    await expect.poll(() => selectedLines(tab)).toEqual(["sphinx"]);
    await touch("touchEnd");
    // The pressed word is a link, and lifting the finger after a long press must not open the
    // link's dialog.
    expect(await tab.getByRole("dialog").count()).toBe(0);
  };
  const drag = async (edge: "left" | "right", x: number, y: number) => {
    // The drag starts at the handle's centre and is given as a distance, so the selection's end
    // moves as far as the finger, wherever on the handle that has its hold.
    const from = centreOf((await tab.locator(`[class*=_${edge}_]`).boundingBox())!);
    await touch("touchStart", from);
    await touch("touchMove", [from[0] + x, from[1] + y]);
    await touch("touchEnd");
  };
  // Past the end of the next line, into the margin.
  await touch("touchStart", centreOf(word));
  await expect.poll(() => selectedLines(tab)).toEqual(["sphinx"]);
  await touch("touchMove", [340, next.y + next.height / 2]);
  await touch("touchEnd");
  await expect.poll(() => selectedLines(tab)).toEqual(["sphinx", "quartz of black"]);
  await tab.keyboard.press("Escape");

  await press();
  // To the middle of the next word.
  await drag("right", next.x + next.width / 2 - word.x - word.width, next.y - word.y);
  // In Helvetica at 20 points "o" is about 11.1 wide and "f" 5.6, so the middle of "of" lies at
  // 8.3, past the middle of "o" at 5.6. The selection therefore takes in the "o" and leaves the
  // "f".
  await expect.poll(() => selectedLines(tab)).toEqual(["sphinx", "quartz o"]);
  // Far past the other end. The left end stops before the last letter, so a selection of one
  // letter remains.
  await drag("left", 200, 200);
  await expect.poll(() => selectedLines(tab)).toEqual(["o"]);
  expect(await tab.evaluate(() => page.events)).toEqual(["loaded"]);

  await tab.touchscreen.tap(300, 500);
  await expect.poll(() => selectedLines(tab)).toEqual([]);
  await press();
  // It is a link.
  await tab.touchscreen.tap(...centreOf(word));
  // The tap ends the selection and opens the link's dialog, which would be in the way of the next
  // press.
  await tab.getByRole("button", { name: "Close" }).tap();
  expect(await selectedLines(tab)).toEqual([]);
  await press();
  await tab.keyboard.press("Escape");
  expect(await selectedLines(tab)).toEqual([]);
  await press();
  // It would hide the match.
  await tab.evaluate(() => void page.controller.searchText("sphinx"));
  await expect.poll(() => selectedLines(tab)).toEqual([]);

  // Without a margin the handle hangs on the other side.
  await tab.evaluate(() => page.events.splice(0));
  await tabs.showPainted(tab, "narrow.pdf", makePage(0, 150));
  const edge = await findText(tab, "quartz");
  await touch("touchStart", centreOf(edge));
  await expect.poll(() => selectedLines(tab)).toEqual(["quartz"]);
  await touch("touchEnd");
  const handles = await tab.locator("[class*=_left_], [class*=_right_]").all();
  const boxes = await Promise.all(handles.map((handle) => handle.boundingBox()));
  // A handle that hung to the left of the first letter would begin at a negative x here, outside
  // the screen.
  expect(boxes.map((box) => box!.x >= 0)).toEqual([true, true]);
});

test("lets a screen reader find pages, read them and hear of matches", async () => {
  const tab = await tabs.open();
  await show(tab);
  const text = tab.getByRole("region", { name: "1/1" }).getByText("my sphinx quartz of black");
  await text.waitFor({ state: "attached" });
  // The letter stands once in "quartz" and once in "black", hence two matches.
  await tab.evaluate(() => void page.controller.searchText("a"));
  await tab.getByRole("status").getByText("Match 1 of 2").waitFor({ state: "attached" });
});

test("a page stays as it is where the system has colours of high contrast", async () => {
  const tab = await tabs.open();
  await show(tab);
  await tab.getByText("my sphinx").waitFor({ state: "attached" });
  const takePage = () => tab.getByRole("region", { name: "1/1" }).screenshot();
  const usual = await takePage();
  await tab.emulateMedia({ forcedColors: "active", colorScheme: "dark" });
  // Compares the bytes of the two pictures, so a single changed pixel would show.
  expect(usual.equals(await takePage())).toBe(true);
});

test("selects text with a mouse, copies it, and drags the page beside it", async () => {
  const tab = await tabs.open({ permissions: ["clipboard-read"] });
  await show(tab);
  await tab.evaluate(() => {
    page.controller.zoomLevel = 2;
  });
  const [from, to] = [await findText(tab, "my"), await findText(tab, "quartz")];
  const scroll = () => tab.evaluate(() => page.controller.scrollOffset.y);
  // Read after the searches, which may themselves scroll to a match.
  const y = await scroll();
  // Before the first letter, as hands do.
  await tab.mouse.move(from.x - 8, from.y + from.height / 2);
  await tab.mouse.down();
  await tab.mouse.move(to.x + to.width, to.y + to.height / 2, { steps: 5 });
  await tab.mouse.up();
  await tab.keyboard.press("Control+C");
  expect(await tab.evaluate(() => navigator.clipboard.readText())).toBe("my sphinx\nquartz");

  // A place beside the text: pressed there, the mouse moves the page. Dragging up by 100 scrolls
  // down, and the selection stays.
  await tab.mouse.move(300, 600);
  await tab.mouse.down();
  await tab.mouse.move(300, 500, { steps: 5 });
  await tab.mouse.up();
  await expect.poll(scroll).toBeGreaterThan(y);
  expect(await selectedLines(tab)).toEqual(["my sphinx", "quartz"]);
});

test("offers to copy and to mark what is selected", async () => {
  const { tab, touch } = await tabs.openPhone();
  await tab.context().grantPermissions(["clipboard-read", "clipboard-write"]);
  await show(tab);
  const word = centreOf(await findText(tab, "sphinx"));
  const choose = async (label: string) => {
    await touch("touchStart", word);
    await expect.poll(() => selectedLines(tab)).toEqual(["sphinx"]);
    await touch("touchEnd");
    await tab.getByRole("button", { name: label }).tap();
    // Waiting for the selection to go shows that the command has been taken, before the next one
    // presses the word again.
    await expect.poll(() => selectedLines(tab)).toEqual([]);
  };
  await choose("Copy");
  expect(await tab.evaluate(() => navigator.clipboard.readText())).toBe("sphinx");
  await choose("Squiggly");
  const saved = new PdfDocument({ inputBytes: await saveDocument(tab) });
  // The first annotation is the link that `makePage` puts on the page, so the new mark is the
  // second.
  const [, mark] = saved.pages.at(0).annotations;
  expect(mark).toMatchObject({ textMarkupAnnotationType: "squiggly" });
});

test("has no pinch on its menu enlarge the screen, which none on the pages could undo", async () => {
  const { tab, touch } = await tabs.openPhone();
  await show(tab);
  await touch("touchStart", centreOf(await findText(tab, "sphinx")));
  await expect.poll(() => selectedLines(tab)).toEqual(["sphinx"]);
  await touch("touchEnd");
  const menu = tab.getByRole("list", { name: "Selected text" });
  await menu.waitFor();
  const [x, y] = centreOf((await menu.boundingBox())!);
  // The fingers go from 5 to 75 pixels off the centre on both axes, fifteen times as far apart,
  // which would be a plain zoom wherever the browser allowed one.
  for (let distance = 5; distance < 80; distance += 5) {
    const type = distance === 5 ? "touchStart" : "touchMove";
    await touch(type, [x - distance, y - distance], [x + distance, y + distance]);
    await tab.waitForTimeout(16);
  }
  await touch("touchEnd");
  // The browser's own zoom shows up in this scale, not in the viewer's zoom level.
  expect(await tab.evaluate(() => visualViewport!.scale)).toBe(1);
});
