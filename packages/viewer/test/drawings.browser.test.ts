/*
 * Compares what the viewer draws on a page with what the saved file shows, and tries undo, redo
 * and touch on drawings in a real browser. One ViewerTabs is started for the tests here, and its
 * tabs are closed after each of them. The comparisons run in a loop: draw through the page's own
 * helper, let save take a screenshot and store the file, have the browser compare the two, then
 * undo so that the next drawing meets an empty page.
 */
import { writeFile } from "node:fs/promises";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { afterAll, afterEach, beforeAll, expect, test } from "vitest";
import { buildFile, stream } from "../../../tools/testing/build-file.ts";
import type { ViewerPage } from "./page/main.tsx";
import { saveDocument, storage, takePicture, ViewerTabs } from "./start-viewer.ts";

declare const page: ViewerPage;

let tabs: ViewerTabs;

beforeAll(async () => {
  tabs = await ViewerTabs.start();
});
afterAll(() => tabs?.end());
afterEach(() => tabs.closeAll());

/**
 * The crop box is 300 by 400 points, as large as the plain page, but starts at 10, 10: a drawing
 * placed from the media box's corner at -20, -20 would lie 30 points off.
 */
const cropped = "/MediaBox[-20 -20 330 430]/CropBox[10 10 310 410]";

/** An empty page whose content leaves the graphics state in disorder. */
function makeFile(entries: string): Uint8Array {
  // The content closes one q too many, then opens another and scales by 3 without closing it.
  // Whatever is appended without regard to this comes out three times as large. The last object is
  // a white square that the papers with annotations stretch over the whole media box.
  return buildFile([
    "<</Type/Catalog/Pages 2 0 R/AcroForm<</Fields[]>>>>",
    "<</Type/Pages/Kids[3 0 R]/Count 1>>",
    `<</Type/Page/Parent 2 0 R/Contents 4 0 R${entries}>>`,
    stream("", "q 2 0 0 2 40 40 cm 0.5 g Q Q q 3 0 0 3 0 0 cm"),
    stream("/Subtype/Form/BBox[0 0 1 1]", "1 g 0 0 1 1 re f"),
  ]);
}

/** What the screen shows of a drawing, and where to find the saved page that is to look like it. */
async function save(tab: Page) {
  await tab.locator("[data-page] svg").last().waitFor();
  // An image element may be there before its picture can be painted, so the screenshot waits for
  // the decoding.
  await tab
    .locator("image")
    .evaluateAll((pictures: HTMLImageElement[]) =>
      Promise.all(pictures.map((each) => each.decode())),
    );
  const shot = await takePicture(tab);
  await writeFile(join(tabs.phone.storage, "saved.pdf"), await saveDocument(tab));
  const paper = (await tab.locator("[data-page]").boundingBox())!;
  // Boxes come in CSS pixels, while the screenshot has two pixels for each of them, so the tab has
  // to be opened with a deviceScaleFactor of 2.
  const [x, y, width, height] = [paper.x, paper.y, paper.width, paper.height].map((l) => 2 * l);
  return [shot, { file: `${storage}saved.pdf`, x, y, width, height }] as const;
}

const papers = [
  { what: "upright", entries: "/MediaBox[0 0 300 400]" },
  { what: "turned by 90 degrees", entries: "/MediaBox[0 0 300 400]/Rotate 90" },
  { what: "cropped and turned by 180 degrees", entries: `${cropped}/Rotate 180` },
  { what: "cropped and turned by 270 degrees", entries: `${cropped}/Rotate 270` },
  {
    what: "covered by a stamp",
    entries: `${cropped}/Rotate 90/Annots[<</Subtype/Stamp/Rect[-20 -20 330 430]/AP<</N 5 0 R>>>>]`,
  },
  {
    what: "covered by a field",
    entries: `${cropped}/Rotate 270/Annots[<</Subtype/Widget/FT/Tx/T(All)/Rect[-20 -20 330 430]
      /MK<</BG[1]>>/AP<</N 5 0 R>>>>]`,
  },
];

/** How much ink may lie a pixel or more beside its place. The edges of letters are smoothed in different ways. */
const limits = {
  text: 0.1,
  lines: 0.1,
  watermark: 0.03,
  picture: 0.007,
  "turned picture": 0.007,
  stroke: 0.0005,
};

test.each(papers)(
  "what is drawn on a page that is $what lies and looks the same in the file",
  async ({ entries }) => {
    const tab = await tabs.open({ deviceScaleFactor: 2 });
    await tabs.showPainted(tab, "plain.pdf", makeFile(entries));
    for (const [kind, limit] of Object.entries(limits)) {
      await tab.evaluate((kind) => page.draw(kind), kind);
      const strays = await tab.evaluate(
        (pictures) => page.findStrays(...pictures),
        await save(tab),
      );
      expect(strays, kind).toBeLessThan(limit);
      await tab.keyboard.press("Control+z");
    }
  },
);

test("texts in all writings take the same place in the file", async () => {
  const tab = await tabs.open({ deviceScaleFactor: 2 });
  await tabs.showPainted(tab, "plain.pdf", makeFile("/MediaBox[0 0 300 400]"));
  const texts = [
    "Привет, мир! Это проверка.",
    "Bản nháp của hợp đồng",
    "مرحبا بالعالم! هذا نص طويل Paperlon 2024. نعم",
    "日本語のテスト！カタカナ！Köln",
    "Thanks 👍 a lot",
    "Family 👨\u200d👩\u200d👧\u200d👦",
    "Draft / Черновик / مسودة / 草稿",
  ];
  for (const text of texts) {
    await tab.evaluate((text) => page.drawText(text), text);
    const [shown, written] = await tab.evaluate(
      (pictures) => page.findInk(...pictures),
      await save(tab),
    );
    // Compares the ink side by side, so a text that is shifted, too wide or too high fails by its
    // worst side.
    const distances = shown.map((side, index) => Math.abs(side - written[index]));
    expect(Math.max(...distances), text).toBeLessThan(4);
    await tab.keyboard.press("Control+z");
  }
});

test("people see what they undo and redo, wherever they are", async () => {
  const tab = await tabs.open();
  const paper = "<</Type/Page/Parent 2 0 R/MediaBox[0 0 300 400]>>";
  const file = buildFile([
    "<</Type/Catalog/Pages 2 0 R>>",
    "<</Type/Pages/Kids[3 0 R 4 0 R 5 0 R 6 0 R]/Count 4>>",
    ...[paper, paper, paper, paper],
  ]);
  await tabs.showPainted(tab, "long.pdf", file);
  const scroll = () => tab.evaluate(() => page.controller.scrollOffset.y);
  for (const kind of ["picture", "stroke", "text"]) {
    await tab.evaluate((kind) => page.draw(kind), kind);
    // At 100 the drawing is still in sight, so undo must not move the view. From page 4 it is not,
    // and both redo and undo have to lead back.
    await tab.evaluate(() => page.controller.jumpTo(0, 100));
    await tab.keyboard.press("Control+z");
    await tab.waitForTimeout(100);
    // It is in sight.
    expect(await scroll()).toBe(100);
    for (const key of ["y", "z"]) {
      await tab.evaluate(() => page.controller.jumpToPage(4));
      await tab.keyboard.press(`Control+${key}`);
      await expect.poll(scroll).toBeLessThan(480);
    }
  }
});

test("an application's frame follows one finger or two, each time in one step", async () => {
  const { tab, touch } = await tabs.openPhone();
  await writeFile(
    join(tabs.phone.storage, "turned.pdf"),
    makeFile("/MediaBox[0 0 300 400]/Rotate 90"),
  );
  await tab.evaluate((file) => page.showWithFrames(file), `${storage}turned.pdf`);
  await tab.evaluate(() => page.draw("picture"));
  const frame = tab.locator("[data-frame]");
  // Frame and picture are measured together: expecting the same box twice shows that the frame
  // stays on its drawing. Rounding takes out fractions of a pixel.
  const boxes = async () => {
    const places = [await frame.boundingBox(), await tab.locator("image").boundingBox()];
    return places.map((place) => Object.values(place!).map(Math.round));
  };
  await frame.waitFor();
  const [start, drawn] = await boxes();
  expect(drawn).toEqual(start);
  const [x, y, width, height] = start;

  await touch("touchStart", [x + 20, y + 20]);
  await touch("touchMove", [x + 10, y + 50]);
  await touch("touchMove", [x, y + 70]);
  await touch("touchEnd");
  // From x + 20, y + 20 to x, y + 70 the finger goes 20 to the left and 50 down.
  const moved = [x - 20, y + 50, width, height];
  await expect.poll(boxes).toEqual([moved, moved]);

  // The second finger may come anywhere.
  const [left, top] = [moved[0] + 20, moved[1] + 20];
  await touch("touchStart", [left, top]);
  await touch("touchStart", [left, top], [left + 60, top]);
  await touch("touchMove", [left, top], [left + 60, top + 60]);
  await touch("touchMove", [left, top], [left, top + 120]);
  await touch("touchEnd", [left, top]);
  // One finger is lifted and the other goes on. The single undo below has to take back whatever
  // this does together with the turn.
  await touch("touchMove", [left + 90, top]);
  await touch("touchEnd");
  // The distance between the fingers grows from 60 to 120, and their line turns from level to
  // upright: twice the size and a quarter turn, so width and height change places.
  const turned = [2 * height, 2 * width];
  await expect
    .poll(async () => (await boxes()).map((box) => box.slice(2)))
    .toEqual([turned, turned]);
  // Two fingers on the frame must not zoom the pages as well.
  expect(await tab.evaluate(() => page.controller.zoomLevel)).toBe(1);

  await tab.keyboard.press("Control+z");
  await expect.poll(boxes).toEqual([moved, moved]);
  await tab.keyboard.press("Control+z");
  expect(await boxes()).toEqual([start, start]);
});
