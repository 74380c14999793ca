/*
 * Draws a single page that imitates a scanned album sheet: a straight background, slightly turned
 * cardboard over it, and two generated lake photos with captions. Everything after the first
 * rectangle is drawn in the turned coordinates of the sheet, and each photo adds its own turn for
 * as long as it is being placed. Soft shadows come from one helper that stacks faint rectangles.
 * Later drawing covers earlier, so the order of the calls matters throughout.
 */
import {
  PdfBitmap,
  PdfDocument,
  type PdfGraphics,
  PdfPen,
  PdfPoint,
  PdfRectangle,
  PdfSolidBrush,
} from "@paperlon/engine";
import { type LakeView, makeLakePhoto } from "./lake-photo.ts";
import { rgb, textStyle, writeLine } from "./text.ts";

const typed = textStyle("courier", 12, rgb(0x3b3732));
const scanner = new PdfSolidBrush(rgb(0xc9c7c2));
const cardboard = new PdfSolidBrush(rgb(0xe9e1d0));
const border = new PdfSolidBrush(rgb(0xfaf7ef));
const corner = new PdfSolidBrush(rgb(0x4b443b));
const shadow = new PdfSolidBrush(rgb(0x2a2018));

/**
 * A negative height puts the sun about 71 pixels above the photo's upper edge, so only its glow
 * reaches into the sky.
 */
const morning: LakeView = {
  seed: 21,
  sky: [104, 160, 205],
  horizon: [236, 240, 228],
  land: [30, 66, 58],
  sun: [0.2, -0.3],
};
const evening: LakeView = {
  seed: 7,
  sky: [92, 120, 168],
  horizon: [255, 205, 150],
  land: [44, 46, 62],
  sun: [0.62, 0.5],
};

/** A page of an old album as it comes out of a scanner: not quite straight. */
export function makeAlbumPage(): PdfDocument {
  const document = new PdfDocument();
  document.pageSettings.setMargins(0);
  const { graphics } = document.pages.add();
  // Drawn before the turn, so it stays straight and shows as an uneven strip where the cardboard
  // ends short of the right and lower edges.
  graphics.drawRectangle(new PdfRectangle(0, 0, 595, 842), { brush: scanner });
  graphics.rotateTransform(0.4);
  graphics.drawRectangle(new PdfRectangle(-10, -10, 597, 844), { brush: cardboard });
  // The rectangles share their left side and end at x = 3.5 to 47. All 30 overlap at the edge,
  // which darkens it by about 36 % (1 - 0.985 ** 30).
  shade(graphics, 30, 0.015, (step) => new PdfRectangle(-10, -10, 12 + 1.5 * step, 844));

  placePhoto(graphics, morning, 296, 212, -1.3);
  writeLine(graphics, "The lake on our first morning", typed, 296, 390, "center");
  placePhoto(graphics, evening, 299, 584, 0.9);
  writeLine(graphics, "and on the last evening. August 1987", typed, 299, 762, "center");
  return document;
}

/** Puts a print with its middle at (x, y), turned by an angle, in corners that hold it. */
function placePhoto(
  graphics: PdfGraphics,
  view: LakeView,
  x: number,
  y: number,
  angle: number,
): void {
  // Half the width and height, as the print is drawn around the origin and so turns about its
  // middle.
  const [right, bottom] = [216, 146];
  const around = (space: number) =>
    new PdfRectangle(-right - space, -bottom - space, 2 * (right + space), 2 * (bottom + space));
  const state = graphics.save();
  graphics.translateTransform(x, y);
  graphics.rotateTransform(angle);
  // Just outside the print all five layers overlap; 5 units out only the last is left.
  shade(graphics, 5, 0.05, (step) => around(step));
  graphics.drawRectangle(around(0), { brush: border });
  graphics.drawImage(new PdfBitmap(makeLakePhoto(view)), around(-10));
  // Readers draw the edges of a turned picture jagged, but lines smooth.
  graphics.drawRectangle(around(-9), { pen: new PdfPen(border.color, { width: 3 }) });
  for (const [dx, dy] of [
    [-1, -1],
    [1, -1],
    [1, 1],
    [-1, 1],
  ]) {
    // The corner lies 3 units outside the print and its legs run 26 units back inwards: for [1, 1]
    // from (219, 149) to (193, 149) and (219, 123).
    const [cornerX, cornerY] = [dx * (right + 3), dy * (bottom + 3)];
    const points = [
      new PdfPoint(cornerX, cornerY),
      new PdfPoint(cornerX - dx * 26, cornerY),
      new PdfPoint(cornerX, cornerY - dy * 26),
    ];
    graphics.drawPolygon(points, { brush: corner });
  }
  graphics.restore(state);
}

/** A soft shadow, made of faint ones that grow step by step. */
function shade(
  graphics: PdfGraphics,
  steps: number,
  opacity: number,
  boundsAt: (step: number) => PdfRectangle,
): void {
  // Restoring the state ends the transparency, or what is drawn next would be faint too.
  const state = graphics.save();
  graphics.setTransparency(opacity);
  for (let step = 1; step <= steps; step++) {
    graphics.drawRectangle(boundsAt(step), { brush: shadow });
  }
  graphics.restore(state);
}
