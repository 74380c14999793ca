/*
 * Runs the viewer in a browser and checks its annotations by pictures, touches and keys. Each test
 * builds a one-page PDF with `makeFile`, has it shown in a tab and then acts as a reader would, or
 * calls the page's own `page` object. The first test follows marks into the saved file and back;
 * the others look at what taps, drags, zooming and undo do to a note or a highlight. The tests
 * share one `ViewerTabs`, started once, and the tabs are closed after each test.
 */
import { writeFile } from "node:fs/promises";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { afterAll, afterEach, beforeAll, expect, test } from "vitest";
import { buildFile, stream } from "../../../tools/testing/build-file.ts";
import type { ViewerPage } from "./page/main.tsx";
import { saveDocument, storage, takePicture, ViewerTabs } from "./start-viewer.ts";

/**
 * This lives in the browser, not in Node. Only functions handed to `tab.evaluate` can use it, and
 * they can't see the test's variables, so values go in as arguments.
 */
declare const page: ViewerPage;

let tabs: ViewerTabs;

beforeAll(async () => {
  tabs = await ViewerTabs.start();
});
// `tabs` is still undefined when the start has failed, and the `?.` keeps a second error from
// joining the first.
afterAll(() => tabs?.end());
afterEach(() => tabs.closeAll());

/** A page of 300 x 400 points with grey text, partly on a coloured ground. */
function makeFile(boxes: string, annotation = ""): Uint8Array {
  // Each Td goes 30 points down from the one before, so the eight baselines run from 390 to 180,
  // and the lowest lies on the coloured ground, which ends at 200.
  const lines = "0 -30 Td (sphinx of black quartz) Tj ".repeat(8);
  // Objects are numbered by their place in this list, from 1: the page is 3, its annotation 6 and
  // the red form 7, which `annotation` can name as its appearance. Moving an entry breaks these
  // references.
  return buildFile([
    "<</Type/Catalog/Pages 2 0 R>>",
    "<</Type/Pages/Kids[3 0 R]/Count 1>>",
    `<</Type/Page/Parent 2 0 R/Resources<</Font<</F 5 0 R>>>>/Contents 4 0 R${boxes}/Annots[6 0 R]>>`,
    stream("", `0.9 1 1 rg 0 0 900 200 re f 0.3 g BT /F 24 Tf 20 420 Td ${lines} ET`),
    "<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>",
    `<</Type/Annot${annotation}>>`,
    stream("/Subtype/Form/BBox[0 0 9 9]", "1 0 0 rg 0 0 9 9 re f"),
  ]);
}

test.each([
  { what: "an upright page", boxes: "/MediaBox[0 0 300 400]" },
  { what: "a turned page", boxes: "/MediaBox[0 0 300 400]/Rotate 90" },
  { what: "a cropped page", boxes: "/MediaBox[-20 -20 330 430]/CropBox[10 10 310 410]" },
  {
    what: "a page that WebKit shows on Linux",
    boxes: "/MediaBox[0 0 300 400]",
    userAgent: "X11; Linux x86_64 AppleWebKit/605 Safari/605",
  },
])("marks on $what look in the file as they did when added", async ({ boxes, userAgent }) => {
  const compare = async (tab: Page, name: string) => {
    const place = (await tab.locator("[data-page]").boundingBox())!;
    const sides = [place.x, place.y, place.width, place.height];
    // The box is in CSS pixels and the picture has two device pixels for each, as the tabs are
    // opened with a scale factor of 2: a width of 360 is 720 in the picture.
    const [x, y, width, height] = sides.map((length) => 2 * length);
    const paper = { file: storage + name, x, y, width, height };
    const shot = await takePicture(tab);
    return tab.evaluate(([shot, paper]) => page.compare(shot, paper), [shot, paper] as const);
  };
  const tab = await tabs.open({ deviceScaleFactor: 2, userAgent });
  await tabs.showPainted(tab, "plain.pdf", makeFile(boxes));
  await tab.evaluate(() => {
    page.mark("highlight", [20, 20, 180, 26], [20, 44, 100, 26]);
    page.mark("underline", [20, 80, 200, 60]);
    page.mark("strikethrough", [20, 150, 200, 60]);
    page.mark("squiggly", [20, 220, 200, 60]);
    page.note(220, 100, "hello");
  });
  await tab.getByRole("button", { name: "hello" }).waitFor();
  const saved = await saveDocument(tab);
  // `compare` names a file by its path in the phone's storage, so the saved bytes must lie there
  // before the next line.
  await writeFile(join(tabs.phone.storage, "saved.pdf"), saved);
  const seen = [await compare(tab, "plain.pdf"), await compare(tab, "saved.pdf")];
  const again = await tabs.open({ deviceScaleFactor: 2, userAgent });
  await tabs.showPainted(again, "saved.pdf", saved);
  await again.getByRole("button", { name: "hello" }).waitFor();
  seen.push(await compare(again, "saved.pdf"));
  // The marked page must differ clearly from the file without marks. Otherwise the small
  // differences asked for below would prove nothing, since marks that were never drawn would pass
  // too.
  expect(seen[0]).toBeGreaterThan(4);
  expect(Math.max(seen[1], seen[2])).toBeLessThan(0.1);
});

test("a note is tapped, dragged, written in, and all of it undone", async () => {
  const { tab, touch } = await tabs.openPhone();
  const note = "/Subtype/Text/Rect[150 300 180 330]/Contents(old)/C[1 1 0]/AP<</N 7 0 R>>";
  await tabs.showPainted(tab, "note.pdf", makeFile("/MediaBox[0 0 300 400]", note));
  const button = tab.getByRole("button", { name: "Note" });
  await button.waitFor();
  const box = async () => (await button.boundingBox())!;
  const isSelected = () => button.getAttribute("aria-pressed");
  const start = await box();
  // The file's red look is gone, and the icon's black lines take its place.
  const shot = await takePicture(tab);
  expect(await tab.evaluate((shot) => page.countPixels(shot, "gb"), shot)).toBeLessThan(400);
  // Grips the note 10 pixels inside its corner at `start` and leaves the finger down, so that the
  // caller can lift it or add a second one. The note must be back at `start` before each call.
  const drag = async (...points: [x: number, y: number][]) => {
    await touch("touchStart", [start.x + 10, start.y + 10]);
    for (const point of points) await touch("touchMove", point);
  };
  await button.tap();
  await expect.poll(isSelected).toBe("true");
  await drag([200, 300], [350, 100]);
  await touch("touchEnd");
  // With the grip at 10 pixels, a finger at (350, 100) would take the corner to (340, 90). The
  // note ends instead with its right edge at 360 and its top at 160.
  const corner = { ...start, x: 360 - start.width, y: 160 };
  await expect.poll(box).toEqual(corner);
  await tab.keyboard.press("Control+z");
  expect(await box()).toEqual(start);
  await tab.keyboard.press("Control+Shift+Z");
  expect(await box()).toEqual(corner);
  await tab.keyboard.press("Control+z");

  // Another finger, and both zoom the page. The note keeps its size.
  await drag([200, 300]);
  await touch("touchStart", [200, 300], [300, 300]);
  // The gap between the fingers grows from 100 to 200 pixels, which makes the zoom level 2.
  for (let step = 0; step <= 50; step += 5) {
    await touch("touchMove", [200 - step, 300], [300 + step, 300]);
  }
  await touch("touchEnd");
  const zoom = () => tab.evaluate(() => page.controller.zoomLevel);
  await expect.poll(zoom).toBe(2);
  await expect.poll(async () => (await box()).width).toBeCloseTo(start.width);
  // Back at level 1 the note must lie at `start`: the drag that the first finger had begun is
  // dropped and not left half done.
  await tab.evaluate(() => {
    page.controller.zoomLevel = 1;
  });
  await expect.poll(box).toEqual(start);

  for (let count = 0; count < 2; count++) {
    await tab.touchscreen.tap(start.x + 10, start.y + 10);
  }
  await tab.getByRole("dialog").getByRole("textbox").waitFor();
  // The caret stands behind the old text, so "old" becomes "older".
  await tab.keyboard.type("er");
  // What is typed and not saved yet is not lost without a question.
  const asked = tab.waitForEvent("dialog");
  // Not awaited here, as the reload hangs until the question is answered. Once that is dismissed
  // the page stays, the reload fails, and the catch turns the failure into "stayed".
  const reload = tab.reload({ timeout: 1000 }).catch(() => "stayed");
  await (await asked).dismiss();
  expect(await reload).toBe("stayed");
  await tab.getByRole("button", { name: "SAVE" }).tap();
  await expect.poll(() => button.getAttribute("aria-label")).toBe("Note: older");
  await tab.keyboard.press("Control+z");
  expect(await button.getAttribute("aria-label")).toBe("Note: old");

  // No hand holds a mouse still.
  for (const clickCount of [1, 2]) {
    // Between press and release the mouse moves 3 pixels across and 2 down. That must still count
    // as a click, and the second one as a double click that opens the note, without moving it.
    await tab.mouse.move(start.x + 10, start.y + 10);
    await tab.mouse.down({ clickCount });
    await tab.mouse.move(start.x + 13, start.y + 12, { steps: 3 });
    await tab.mouse.up({ clickCount });
  }
  await tab.getByRole("button", { name: "Close" }).click();
  expect(await box()).toEqual(start);

  // Only a selected note can be dragged.
  await tab.touchscreen.tap(50, 500);
  await expect.poll(isSelected).toBe("false");
  await drag([200, 300], [350, 100]);
  await touch("touchEnd");
  expect(await box()).toEqual(start);
});

test("marks let taps through, and are selected by them", async () => {
  const tab = await tabs.open();
  await tabs.showPainted(tab, "plain.pdf", makeFile("/MediaBox[0 0 300 400]"));
  await tab.evaluate(() => page.mark("highlight", [20, 20, 180, 26]));
  await tab.locator("[data-page] svg").waitFor();
  // Counts the elements with a solid outline, which is how a selected mark shows.
  const frames = () =>
    tab.locator("[data-page] div").evaluateAll((elements) => {
      return elements.filter((element) => getComputedStyle(element).outlineStyle === "solid")
        .length;
    });
  await tab.mouse.click(50, 200);
  await expect.poll(frames).toBe(1);
  // The click that selected the highlight has reached the page as a tap too, and once only.
  await expect.poll(() => tab.evaluate(() => page.events)).toEqual(["tap"]);
  await tab.mouse.click(50, 500);
  await expect.poll(frames).toBe(0);
});
