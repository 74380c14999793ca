/*
 * Turns small black pictures into a PDF and paints the result to measure where the black lands,
 * which shows size and place on the sheet in one go. The converter stores its file in the
 * library's Download folder, so the tests read it back from there, while a scan is handed back as
 * data.
 */
import { readdirSync, readFileSync } from "node:fs";
import { expect, test } from "vitest";
import { makePng } from "../../../../tools/testing/make-png.ts";
import { findFaults } from "../../../../tools/testing/qpdf.ts";
import { RenderedFile } from "../../../../tools/testing/renderer.ts";
import { convertImagesToPdf } from "../../src/tools/image-to-pdf/image-to-pdf.ts";
import { makeScan } from "../../src/tools/scan-pdf/make-scan.ts";
import { useLibrary } from "../documents/library.ts";

const library = useLibrary();

const convert = (images: readonly Blob[]) =>
  convertImagesToPdf({ images, fileName: "Pictures" }, { report() {} });

/** A black picture. */
const makeImage = (width: number, height: number) => {
  const samples = Array.from({ length: width * height }, () => 0);
  return new Blob([
    makePng({ width, height, bitDepth: 8, colorType: 0, samples }) as Uint8Array<ArrayBuffer>,
  ]);
};

/** Where the dark part of a page lies, in points: left, top, right, bottom. */
function findInk(file: RenderedFile, page: number): number[] {
  const { width, pixels } = file.render(page, 2);
  // A pixel has four bytes, so only every fourth offset is looked at; the first channel is enough
  // for a grey picture.
  const dark = Array.from(pixels.keys()).filter((at) => at % 4 === 0 && pixels[at] < 128);
  const columns = dark.map((at) => (at / 4) % width);
  const rows = dark.map((at) => Math.floor(at / 4 / width));
  // The upper bound is exclusive: pixels 80 to 1109 give 80 and 1110, which are 40 and 555 points
  // at two pixels a point.
  const bounds = (values: number[]) =>
    values.reduce(
      ([low, high], value) => [Math.min(low, value), Math.max(high, value + 1)],
      [Number.POSITIVE_INFINITY, 0],
    );
  const [[left, right], [top, bottom]] = [bounds(columns), bounds(rows)];
  return [left, top, right, bottom].map((pixel) => Math.round(pixel / 2));
}

test("each picture fills a sheet of its own between the margins, in the middle", async () => {
  const images = [makeImage(100, 50), makeImage(6, 12), makeImage(10, 10)];
  await convert(images);
  const made = readFileSync(library.real("Download/Pictures.pdf"));
  expect(findFaults(made)).toBe("");
  const pages = new RenderedFile(made);
  expect([0, 1, 2].map((page) => pages.pageSize(page))).toEqual(images.map(() => [595, 842]));
  // Margins of 40 leave 515 by 762 points. The picture of 100 by 50 becomes 515 by 257.5, so it
  // begins at (842 - 257.5) / 2, about 292.
  expect([0, 1, 2].map((page) => findInk(pages, page))).toEqual([
    [40, 292, 555, 550],
    [107, 40, 488, 802],
    [40, 164, 555, 679],
  ]);
});

test("a damaged picture makes nothing of all", async () => {
  // The good picture comes first, so a file begun before the fault is met would show up below.
  const images = [makeImage(1, 1), new Blob(["no picture"])];
  await expect(convert(images)).rejects.toThrow();
  expect(readdirSync(library.real(""))).toEqual([]);
});

test("a scan's pages are as its photos are", async () => {
  const scan = await makeScan([makeImage(30, 40), makeImage(40, 20)]);
  const pages = new RenderedFile(new Uint8Array(await scan.arrayBuffer()));
  expect(pages.pageCount).toBe(2);
  // The longer side becomes 842 points: 30 by 40 gives 631.5 by 842, and 40 by 20 gives 842 by
  // 421.
  expect([...pages.pageSize(0), ...pages.pageSize(1)]).toEqual([631.5, 842, 842, 421]);
  expect(findInk(pages, 1)).toEqual([0, 0, 842, 421]);
});
