/*
 * Draws a picture that is half red and half blue, renders the saved page and reads single pixels
 * to see where each half went. This shows whether rotation, mirroring and size come out right in
 * the file, not just in the model.
 */
import { expect, test } from "vitest";
import { makePng } from "../../../../tools/testing/make-png.ts";
import { RenderedFile } from "../../../../tools/testing/renderer.ts";
import { PdfDocument } from "../../src/document/pdf-document.ts";
import { PdfRectangle, PdfSize } from "../../src/geometry.ts";
import { PdfBitmap } from "../../src/graphics/images/pdf-bitmap.ts";
import { PdfPageSettings } from "../../src/pages/pdf-page-settings.ts";

// Red on the left, blue on the right.
const samples = Array.from({ length: 40 * 20 }, (_, i) =>
  i % 40 < 20 ? [255, 0, 0] : [0, 0, 255],
);
const png = makePng({ width: 40, height: 20, bitDepth: 8, colorType: 2, samples: samples.flat() });

/** Draws the picture on a page of 100 x 100 points and tells the colour at each point asked for. */
function draw(
  way: Partial<Pick<PdfBitmap, "rotation" | "isMirrored">>,
  bounds: PdfRectangle,
  points: number[][],
): string[] {
  const document = new PdfDocument();
  const page = document.pages.add(new PdfPageSettings(new PdfSize(100, 100)));
  page.graphics.drawImage(Object.assign(new PdfBitmap(png), way), bounds);
  const { width, pixels } = new RenderedFile(document.saveSync()).render(0);
  return points.map(([x, y]) => {
    // The pixel's bytes come as blue, green, red. Neither half of the picture has green, so much
    // of it means bare paper.
    const [blue, green, red] = pixels.subarray(4 * (y * width + x));
    return green > 127 ? "white" : red > blue ? "red" : "blue";
  });
}

// The colours are those at the top left, top right, bottom left and bottom right. A turn is
// clockwise, so 90 brings the red left side to the top. Mirroring comes before the turn: with
// both, blue is on top.
test.each([
  { rotation: 0, colors: ["red", "blue", "red", "blue"] },
  { rotation: 90, colors: ["red", "red", "blue", "blue"] },
  { rotation: 180, colors: ["blue", "red", "blue", "red"] },
  { rotation: 270, colors: ["blue", "blue", "red", "red"] },
  { rotation: 0, isMirrored: true, colors: ["blue", "red", "blue", "red"] },
  { rotation: 90, isMirrored: true, colors: ["blue", "blue", "red", "red"] },
] as const)(
  "a picture fills its bounds the way it is to be seen: $colors",
  ({ colors, ...way }) => {
    const bounds = new PdfRectangle(10, 20, 60, 40);
    // The bounds reach from 10 to 70 and from 20 to 60. These points lie 3 inside the edges, those
    // below 3 outside, so a picture that is too small or too large fails.
    const corners = [
      [13, 23],
      [67, 23],
      [13, 57],
      [67, 57],
    ];
    const outside = [
      [7, 40],
      [73, 40],
      [40, 17],
      [40, 63],
    ];
    expect(draw(way, bounds, corners)).toEqual(colors);
    expect(new Set(draw(way, bounds, outside))).toEqual(new Set(["white"]));
  },
);

// 40 x 20 pixels make 30 x 15 points, so from (10, 10) the picture ends at (40, 25). The last two
// points lie just beyond its right and lower edge.
test("a picture without bounds has three quarters of a point for each pixel", () => {
  const points = [
    [11, 11],
    [38, 23],
    [42, 20],
    [20, 27],
  ];
  const colors = ["red", "blue", "white", "white"];
  expect(draw({}, new PdfRectangle(10, 10, 0, 0), points)).toEqual(colors);
});
