/*
 * Builds the same page at four rotations, puts the editor's tools to work on it in a browser, and
 * holds the screen against the saved file. A blank PDF goes into the application's storage, Hands
 * plays the user, and one picture is taken just before saving. The saved file and the blank one
 * are then rendered at the screen's scale, and the three pictures are compared area by area. The
 * places in Hands, `areas` and makeFile depend on each other, so they must be changed together.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { buildFile, stream } from "../../../../tools/testing/build-file.ts";
import { writeInto } from "../../../../tools/testing/files.ts";
import { makePng } from "../../../../tools/testing/make-png.ts";
import { findFaults } from "../../../../tools/testing/qpdf.ts";
import { difference, type Picture, RenderedFile } from "../../../../tools/testing/renderer.ts";
import { untilSeen } from "../../../../tools/testing/until-seen.ts";
import { type Application, startApplication } from "../application.ts";
import { takePicture } from "./take-picture.ts";

let application: Application;

beforeAll(async () => {
  application = await startApplication();
});
afterAll(() => application.close());

/** Pages that look alike, however they lie in the file. What is seen of each begins at 30, 50. */
const papers = [
  { turn: 0, size: 300, matrix: "1 0 0 1 30 50" },
  { turn: 90, size: 300, matrix: "0 1 -1 0 330 50" },
  { turn: 180, size: 300, matrix: "-1 0 0 -1 330 350" },
  { turn: 270, size: 600, matrix: "0 -2 2 0 30 650" },
];

type Paper = (typeof papers)[number];

/** How large each is on the screen. */
const size = 360;

/**
 * These are both the words printed on the page and the names of the tools that mark them, so an
 * index picks the line as well as the button.
 */
const marks = ["Highlight", "Underline", "Strike"];

/** What each tool makes, and where on the page: left, top, right and bottom. */
const areas = {
  text: [180, 0, 360, 60],
  picture: [220, 70, 360, 160],
  signature: [0, 190, 130, 360],
  watermark: [140, 200, 360, 360],
  highlight: [0, 70, 130, 111],
  underline: [0, 111, 130, 147],
  strikethrough: [0, 147, 130, 180],
};

function makeFile({ turn, size, matrix }: Paper): Uint8Array {
  // The baselines are at 215, 185 and 155. On a page 300 high that is shown at 360 they lie 102,
  // 138 and 174 below the top, as (300 - 215) * 1.2 = 102.
  const lines = marks.map((word, index) => `1 0 0 1 10 ${215 - 30 * index} Tm (${word}) Tj`);
  // The crop box starts away from the origin, so a tool that leaves out the offset misses its
  // place. Size 300 gives a media box of 370 and a crop box from 30, 50 to 330, 350.
  const boxes = `/MediaBox[0 0 ${size + 70} ${size + 70}]/CropBox[30 50 ${size + 30} ${size + 50}]`;
  // Objects are numbered from 1 by their order here, and references such as `4 0 R` rely on it, so
  // a new one belongs at the end.
  return buildFile([
    "<</Type/Catalog/Pages 2 0 R>>",
    // What is shorter than the screen would stand in its middle.
    "<</Type/Pages/Kids[3 0 R 6 0 R]/Count 2/Resources<</Font<</F 5 0 R>>>>>>",
    `<</Type/Page/Parent 2 0 R${boxes}/Rotate ${turn}/Contents 4 0 R>>`,
    stream("", `${matrix} cm BT /F 20 Tf ${lines.join(" ")} ET`),
    "<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>",
    "<</Type/Page/Parent 2 0 R/MediaBox[0 0 300 300]>>",
  ]);
}

/** Four colours of different sizes: turned or mirrored they look otherwise. */
function makeLogo(): Buffer {
  const colors = [
    [255, 0, 0],
    [0, 160, 0],
    [0, 0, 255],
    [255, 200, 0],
  ];
  // The left 20 columns and the top 10 rows are set apart. Index 625 is column 25 of row 10, which
  // gives 1 + 2 = 3, the last colour.
  const samples = Array.from({ length: 60 * 40 }, (_, index) => {
    return colors[(index % 60 < 20 ? 0 : 1) + (index < 60 * 10 ? 0 : 2)];
  });
  const picture = { width: 60, height: 40, bitDepth: 8, colorType: 2, samples: samples.flat() };
  return Buffer.from(makePng(picture));
}

type Place = readonly [x: number, y: number];

/** How far below the window's top the page begins. */
const top = 56;

/** What the user does in the editor. */
class Hands {
  readonly #page: Page;

  constructor(page: Page) {
    this.#page = page;
  }

  async tap(name: string): Promise<void> {
    await this.#page.locator("footer").getByRole("button", { name, exact: true }).click();
  }

  async drag(from: Place, to: Place): Promise<void> {
    const { mouse } = this.#page;
    await mouse.move(...from);
    await mouse.down();
    await mouse.move(...to, { steps: 3 });
    await mouse.up();
  }

  /** Moves what was just placed. */
  async moveTo(name: string, x: number, y: number): Promise<void> {
    const held = this.#page.locator("[data-frame]").getByRole("button", { name });
    const { x: left, y: above, width, height } = (await held.boundingBox())!;
    // The thing is held by its middle, and x and y count from the page's corner: 60, 280 becomes
    // 60, 336 in the window.
    await this.drag([left + width / 2, above + height / 2], [x, top + y]);
  }

  async write(tool: string, text: string): Promise<void> {
    await this.tap(tool);
    await this.#page.getByRole("textbox").fill(text);
    await this.#page.keyboard.press("Enter");
    await this.#page.getByRole("dialog").waitFor({ state: "detached" });
  }

  async addPicture(buffer: Buffer): Promise<void> {
    const chooser = this.#page.waitForEvent("filechooser");
    await this.tap("Add image");
    await (await chooser).setFiles({ name: "logo.png", mimeType: "image/png", buffer });
  }

  async sign(): Promise<void> {
    await this.tap("Sign");
    const pad = this.#page.getByRole("img", { name: "Signature", exact: true });
    const kept = this.#page.getByRole("button", { name: "Signature 1", exact: true });
    // The first run finds an empty pad; later runs share the application and may be offered the
    // signature that was kept.
    await pad.or(kept).waitFor();
    if (await kept.isVisible()) return kept.click();
    const { x, y } = await untilSeen(pad);
    await this.drag([x + 50, y + 50], [x + 150, y + 250]);
    await this.drag([x + 50, y + 100], [x + 60, y + 200]);
    await this.#page.getByRole("button", { name: "Done" }).click();
  }

  async mark(index: number): Promise<void> {
    await this.tap(marks[index]);
    // This is 8 above each baseline of makeFile, through the letters: 94, 130 and 166 below the
    // page's top.
    const y = top + 94 + 36 * index;
    await this.drag([20, y], [120, y]);
    // Counting the marks works only if they are made in the order of their index, on a page that
    // had none.
    await this.#page.locator("[data-page] svg[class*=_mark_]").nth(index).waitFor();
  }

  /** A picture of the page that is seen. */
  look(): Promise<Picture> {
    return takePicture(this.#page, { x: 0, y: top, width: size, height: size });
  }
}

/**
 * Four bytes make a pixel, and right and bottom are themselves left out. With a width of 360,
 * columns 180 to 360 of row 1 are the bytes from 2160 to 2880.
 */
function crop({ width, pixels }: Picture, [left, top, right, bottom]: readonly number[]): Picture {
  const rows = Array.from({ length: bottom - top }, (_, row) => {
    const start = (top + row) * width;
    return pixels.subarray(4 * (start + left), 4 * (start + right));
  });
  return { width: right - left, height: bottom - top, pixels: Buffer.concat(rows) };
}

test.each(papers)(
  "what the tools make looks in the file as on the screen, on a page turned by $turn",
  async (paper) => {
    const name = `turned by ${paper.turn}.pdf`;
    const blank = makeFile(paper);
    writeInto(application.storage, name, blank);
    const page = await application.open({ viewport: { width: size, height: 540 } });
    await page.getByRole("tabpanel", { name: "All" }).getByText(name).click();
    await page.getByRole("button", { name: "Edit PDF" }).click();
    await page.locator("main").last().getByText("Strike").waitFor({ state: "attached" });
    const hands = new Hands(page);
    await hands.tap("Text Style");
    for (const index of marks.keys()) await hands.mark(index);
    await hands.tap("Back");
    await hands.sign();
    await hands.moveTo("Sign", 60, 280);
    await hands.tap("Add");
    await hands.write("Add text", "5 June");
    await hands.moveTo("5 June", 270, 30);
    await hands.addPicture(makeLogo());
    await hands.moveTo("Add image", 290, 110);
    await hands.write("Watermark", "Draft");
    await hands.moveTo("Draft", 260, 280);
    // Takes the frame off.
    await page.mouse.click(170, top + 180);
    // The click at 170, 180 lies in none of `areas`. The frame and the hint have to be gone before
    // the picture is taken, since they are no part of the file.
    await page.locator("[data-frame]").waitFor({ state: "detached" });
    await page.getByText("Select text").waitFor({ state: "detached" });
    const seen = await hands.look();
    await page.getByRole("button", { name: "Save" }).click();
    await page.getByText("Edit PDF Successfully!").waitFor();
    await page.context().close();

    const file = readFileSync(join(application.storage, name));
    expect(findFaults(file)).toBe("");
    // 360 / 300 is 1.2 and 360 / 600 is 0.6, so each page comes out 360 wide, like the picture of
    // the screen.
    const [written, before] = [file, blank].map((each) =>
      new RenderedFile(each).render(0, size / paper.size, true),
    );
    for (const [tool, area] of Object.entries(areas)) {
      const [shown, painted, bare] = [seen, written, before].map((each) => crop(each, area));
      // Without this, a tool that leaves nothing on the screen and nothing in the file would pass
      // the next check.
      expect(difference(bare, painted, 96), tool).toBeGreaterThan(0.004);
      // Letters and slanting edges are smoothed in other ways; two pixels beside its place a thing differs more.
      expect(difference(shown, painted, 96), tool).toBeLessThan(0.0005);
    }
  },
);
