/*
 * Draws with the brush in the real editor and checks the strokes on the screen, in the undo order
 * and in the saved file. The helpers open a file in the editor and give places in pixels of the
 * first page, whose position on the screen is fixed in firstPage. Mouse tests go through draw,
 * while touch tests send events over a browser session, because fingers and a pen have to overlap.
 * Strokes are counted by their path elements, page by page.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { BrowserContextOptions, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { buildFile, stream } from "../../../../tools/testing/build-file.ts";
import { writeInto } from "../../../../tools/testing/files.ts";
import { fingersOn } from "../../../../tools/testing/fingers-on.ts";
import { moveAtOnce } from "../../../../tools/testing/late-finger.ts";
import { findFaults } from "../../../../tools/testing/qpdf.ts";
import { difference, RenderedFile } from "../../../../tools/testing/renderer.ts";
import { createLocalizations } from "../../src/l10n/app-localizations.ts";
import { locales } from "../../src/l10n/locales.ts";
import { type Application, startApplication } from "../application.ts";
import { takePicture } from "./take-picture.ts";

let application: Application;

beforeAll(async () => {
  application = await startApplication();
});
afterAll(() => application.close());

/** Three pages that are seen 450 wide and 360 high: on the screen, the first one is 360 x 288 pixels. */
function makeFile(entries: string): Uint8Array {
  const page = `<</Type/Page/Parent 2 0 R/Contents 7 0 R${entries}>>`;
  return buildFile([
    "<</Type/Catalog/Pages 2 0 R>>",
    "<</Type/Pages/Kids[3 0 R 4 0 R 5 0 R]/Count 3/Resources<</Font<</F 6 0 R>>>>>>",
    page,
    page,
    page,
    "<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>",
    stream("", "BT /F 40 Tf 100 200 Td (Rent) Tj ET"),
  ]);
}

const upright = "/MediaBox[0 0 450 360]";
/**
 * The crop box is 360 wide and 450 high, and the turn makes that 450 x 360, the same as the
 * upright page. Its corner isn't at zero, so a stroke saved without regard to crop or turn lands
 * elsewhere.
 */
const turned = "/MediaBox[-20 -20 430 500]/CropBox[20 10 380 460]/Rotate 90";

/**
 * A page 450 wide fits a screen of 360, which makes 0.8 pixels a point, and 360 high becomes 288.
 */
const firstPage = { x: 0, y: 56, width: 360, height: 288 };

type Place = readonly [x: number, y: number];

async function open(name: string, entries: string, options: BrowserContextOptions = {}) {
  const locale = options.locale === "ar" ? "ar" : "en";
  writeInto(application.storage, name, makeFile(entries));
  // Buttons are found by their texts, so these have to be in the language the page is opened in.
  const texts = createLocalizations(locale, await locales[locale]());
  const page = await application.open({ deviceScaleFactor: 2, ...options });
  const tap = (name: string) => page.getByRole("button", { name, exact: true }).click();
  await page.getByRole("tabpanel").getByText(name).first().click();
  await tap(texts.editPdf);
  await tap(texts.textStyle);
  return { page, texts, tap };
}

/** Draws a line through places on the first page. */
async function draw({ mouse }: Page, [first, ...others]: readonly Place[]): Promise<void> {
  await mouse.move(first[0], firstPage.y + first[1]);
  await mouse.down();
  // Steps in between give the brush several moves per line, like a real hand. With one place alone
  // there is no move at all, and the press leaves a dot.
  for (const [x, y] of others) await mouse.move(x, firstPage.y + y, { steps: 4 });
  await mouse.up();
}

async function takeBrush(page: Page, name = "Brush"): Promise<void> {
  await page.getByRole("button", { name, exact: true }).click();
  // The surface is what takes the strokes, so drawing must wait for it.
  await page.locator("[data-surface]").first().waitFor();
}

const countStrokes = (page: Page, pageNumber: number) =>
  page.locator(`[data-page="${pageNumber}"] path[stroke-width]`).count();

test.each([
  ["an upright page", upright, "en"] as const,
  ["a turned and cropped page, right to left", turned, "ar"] as const,
])("on %s strokes look in the file as on the screen", async (_, entries, locale) => {
  const { page, texts, tap } = await open("drawn.pdf", entries, { locale });
  await takeBrush(page, texts.brush);
  await draw(page, [
    [20, 20],
    [200, 60],
    [330, 30],
  ]);
  // The first stroke was drawn before this, so the new opacity and size must leave it as it is.
  await tap(texts.colorsOption);
  await page.getByRole("slider", { name: texts.opacityOption }).fill("50");
  await tap(texts.done);
  await page.getByRole("slider", { name: texts.size }).fill("20");
  // This half transparent stroke crosses itself near 89, 172. The crossing has to look the same in
  // the file as on the screen.
  await draw(page, [
    [60, 240],
    [120, 100],
    [180, 240],
    [60, 150],
  ]);
  await draw(page, [[300, 200]]);
  // Taken before saving, while the strokes are still drawn by the editor.
  const seen = await takePicture(page, firstPage);
  await tap(texts.save);
  await page.getByText(texts.editPdfSuccess).waitFor();

  const file = readFileSync(join(application.storage, "drawn.pdf"));
  expect(findFaults(file)).toBe("");
  // 0.8 pixels a point on a screen with two device pixels each make 1.6, so both pictures have the
  // same size.
  const saved = new RenderedFile(file).render(0, 1.6);
  // Slanting edges are smoothed in other ways. Ends that aren't round make 0.006.
  expect(difference(seen, saved)).toBeLessThan(0.004);
});

test("strokes go back one by one over all pages, stay without the brush, and are saved with marks", async () => {
  const { page, tap } = await open("marked.pdf", upright);
  const strokes = () => Promise.all([countStrokes(page, 1), countStrokes(page, 2)]);
  await tap("Highlight");
  const editor = page
    .locator("main")
    .filter({ has: page.getByRole("button", { name: "Highlight" }) });
  // The highlighter needs the words of the page, which may come later than its picture.
  await editor.getByText("Rent").first().waitFor({ state: "attached" });
  // The word starts at 100, 200 points, so at 80 pixels from the left with its baseline 128 from
  // the top. The line runs through its letters.
  await draw(page, [
    [85, 118],
    [145, 118],
  ]);
  await page.locator('[data-page="1"] path[fill]').waitFor();

  await takeBrush(page);
  // The first page ends at 288, so 200 and 250 are on page one and 400 is on page two. The order
  // of drawing goes from one page to the other and back.
  for (const y of [200, 400, 250]) {
    await draw(page, [
      [50, y],
      [300, y],
    ]);
  }
  expect(await strokes()).toEqual([2, 1]);
  // The stroke at 250 came last and goes first, then the one at 400, although it is on another
  // page.
  await tap("Undo");
  expect(await strokes()).toEqual([1, 1]);
  await tap("Undo");
  expect(await strokes()).toEqual([1, 0]);
  await tap("Redo");
  expect(await strokes()).toEqual([1, 1]);

  // The first step back leaves the brush, and the second asks before it leaves the editor. Cancel
  // has to keep what was drawn.
  await page.goBack();
  await page.getByRole("button", { name: "Highlight" }).waitFor();
  await page.goBack();
  await tap("Cancel");
  expect(await strokes()).toEqual([1, 1]);
  await tap("Save");
  await page.getByText("Edit PDF Successfully!").waitFor();

  const saved = new RenderedFile(readFileSync(join(application.storage, "marked.pdf")));
  const before = new RenderedFile(makeFile(upright));
  // The second picture includes annotations and the first doesn't.
  const [drawn, marked] = [saved.render(0), saved.render(0, 1, true)];
  // Strokes show without annotations, so they are part of the page itself. The highlight appears
  // with them alone.
  expect(difference(drawn, before.render(0))).toBeGreaterThan(0.005);
  expect(difference(drawn, marked)).toBeGreaterThan(0.005);
});

test("a stroke goes on under other fingers, two at once move the pages, and a pen draws above a hand", async () => {
  const { page } = await open("fingers.pdf", upright, { hasTouch: true, isMobile: true });
  await takeBrush(page);
  const session = await page.context().newCDPSession(page);
  const touch = fingersOn(session);
  const look = async () => [
    await countStrokes(page, 1),
    (await page.locator('[data-page="1"]').last().boundingBox())!.y,
  ];

  await touch("touchStart", [50, 100]);
  await touch("touchMove", [80, 120]);
  // By now the stroke is well under way, so the finger that comes next can't turn it into a
  // gesture of two.
  await page.waitForTimeout(300);
  await touch("touchStart", [80, 120], [300, 300]);
  await touch("touchMove", [200, 140], [300, 200]);
  await touch("touchEnd");
  // One stroke, and the page is still at 56.
  await expect.poll(look).toEqual([1, 56]);

  await touch("touchStart", [50, 300]);
  // Here the second finger follows at once, before the first has moved, so both move the pages.
  await touch("touchStart", [50, 300], [150, 300]);
  await touch("touchMove", [50, 270], [150, 270]);
  await page.waitForTimeout(100);
  await touch("touchEnd");
  // Both fingers went up by 30, so the page goes from 56 to 26, and the first finger leaves no
  // stroke.
  await expect.poll(look).toEqual([1, 26]);

  // This finger is the hand that rests on the screen while the pen draws.
  await touch("touchStart", [300, 250]);
  const pen = (type: "mousePressed" | "mouseMoved" | "mouseReleased", x: number) => {
    const event = { type, x, y: 150, button: "left", pointerType: "pen" } as const;
    return session.send("Input.dispatchMouseEvent", { ...event, buttons: 1, clickCount: 1 });
  };
  await pen("mousePressed", 50);
  await pen("mouseMoved", 200);
  await pen("mouseReleased", 200);
  await touch("touchEnd");
  // The pen added its stroke, and the hand neither drew nor moved the page.
  await expect.poll(look).toEqual([2, 26]);

  await touch("touchStart", [50, 200]);
  await touch("touchMove", [100, 200]);
  // Going back in the middle of a stroke puts the brush away while the finger is still down.
  await page.goBack();
  await page.getByRole("button", { name: "Brush" }).waitFor();
  // The third stroke on this page is the one that was cut short. It stays, and the finger's later
  // moves must not lengthen it.
  const last = page.locator('[data-page="1"] path[stroke-width]').nth(2);
  const path = await last.getAttribute("d");
  await touch("touchMove", [300, 250]);
  await touch("touchEnd");
  expect(await last.getAttribute("d")).toBe(path);
});

test("two fingers zoom, also where a busy page hears of them late", async () => {
  const { page } = await open("busy.pdf", upright, { hasTouch: true, isMobile: true });
  await takeBrush(page);
  // The events carry times that start one second ago, as if the page had been too busy to take
  // them.
  const touch = fingersOn(await page.context().newCDPSession(page), Date.now() / 1000 - 1);
  await touch("touchStart", [150, 150]);
  await touch("touchMove", [150, 140]);
  await touch("touchStart", [150, 140], [150, 200]);
  // The fingers go from 60 to 140 pixels apart, so the page has to become wider than its 360.
  await touch("touchMove", [150, 100], [150, 240]);
  await touch("touchEnd");
  const width = async () => (await page.locator('[data-page="1"]').last().boundingBox())!.width;
  await expect.poll(width).toBeGreaterThan(firstPage.width);
  // The first finger moved 10 pixels before the second came, and that must not remain as a stroke.
  expect(await countStrokes(page, 1)).toBe(0);
});

test("a stroke goes on under another finger, also where a busy page hears of both at once", async () => {
  const { page } = await open("palm.pdf", upright, { hasTouch: true, isMobile: true });
  await takeBrush(page);
  const session = await page.context().newCDPSession(page);
  const goOn = await moveAtOnce(page);
  await fingersOn(session)("touchStart", [50, 100]);
  const end = await goOn([100, 100], [200, 100]);
  // The second finger's times go on from the end of the first one's moves, so the order of events
  // stays true even though the page gets them together.
  const touch = fingersOn(session, end);
  await touch("touchStart", [200, 100], [300, 300]);
  await touch("touchEnd");
  // The stroke has to survive although the page had no time to draw it before the other finger
  // came.
  await expect.poll(() => countStrokes(page, 1)).toBe(1);
});
