/*
 * Draws a one-page ticket: a dark main part with lights, title and facts, and a pale stub with a
 * barcode, parted by a dotted line. Backgrounds and lights come first, because the text has to lie
 * on top of them. Positions are fixed numbers, and those on the stub count from its left edge.
 * Only the date comes from the caller; row, seat, times and price are written out here, some of
 * them on both parts, so a change has to be made in both places.
 */
import {
  PdfDocument,
  type PdfGraphics,
  PdfPageSettings,
  PdfPen,
  PdfPoint,
  PdfRectangle,
  PdfSize,
  PdfSolidBrush,
} from "@paperlon/engine";
import { rgb, textStyle, writeLine } from "./text.ts";

const night = rgb(0x16213e);
const gold = rgb(0xe9b872);
const cream = rgb(0xfbf3e4);
const title = textStyle("timesRoman", 38, cream, { style: "italic" });
const programme = textStyle("timesRoman", 14, cream);
const caption = textStyle("helvetica", 8, gold, { tracking: 1.2 });
const value = textStyle("helvetica", 13, cream, { style: "bold" });
const stubCaption = textStyle("helvetica", 7, rgb(0x8a7a5c), { tracking: 1 });
const stubValue = textStyle("helvetica", 12, night, { style: "bold" });
const code = textStyle("courier", 8, night);

const [width, height] = [595, 255];
const stub = 436;

export function makeConcertTicket(concert: Date): PdfDocument {
  const document = new PdfDocument();
  const settings = new PdfPageSettings(new PdfSize(width, height), "landscape");
  const { graphics } = document.pages.add(settings);
  graphics.drawRectangle(new PdfRectangle(0, 0, stub, height), { brush: new PdfSolidBrush(night) });
  const paper = new PdfRectangle(stub, 0, width - stub, height);
  graphics.drawRectangle(paper, { brush: new PdfSolidBrush(cream) });
  drawLanterns(graphics);

  writeLine(graphics, "OLD CUSTOMS HOUSE, PORT ALDERN", caption, 32, 44);
  writeLine(graphics, "The Lantern Quartet", title, 30, 104);
  writeLine(graphics, "Strings by candlelight: dances, airs and a lullaby", programme, 32, 130);

  // The day is read in local time, so the caller's date has to be built in local time too. The
  // year isn't printed.
  const day = concert.toLocaleDateString("en-GB", {
    weekday: "short",
    day: "numeric",
    month: "long",
  });
  const facts = [
    ["DATE", day, 32],
    ["BEGINS", "19:30", 168],
    ["ROW", "F", 250],
    ["SEAT", "12", 310],
  ] as const;
  for (const [what, text, x] of facts) {
    writeLine(graphics, what, caption, x, 200);
    writeLine(graphics, text, value, x, 219);
  }

  const perforation = new PdfPen(rgb(0xb9a98a), { width: 1.5, dashPattern: [2, 3] });
  graphics.drawLine(perforation, new PdfPoint(stub, 8), new PdfPoint(stub, height - 8));
  const x = stub + 22;
  writeLine(graphics, "ADMIT ONE", stubCaption, x, 44);
  writeLine(graphics, "Row F, seat 12", stubValue, x, 60);
  writeLine(graphics, "DOORS OPEN", stubCaption, x, 88);
  writeLine(graphics, "19:00", stubValue, x, 104);
  writeLine(graphics, "PRICE", stubCaption, x + 78, 88);
  writeLine(graphics, "€ 24", stubValue, x + 78, 104);
  // The digits printed below the bars are a separate string and have to be changed together with
  // these. The width leaves the same 22 units free on the right as on the left.
  drawBarcode(graphics, "40720612", new PdfRectangle(x, 130, width - x - 22, 76));
  writeLine(graphics, "4072 0612", code, x, 219);
  return document;
}

/** Warm lights with a glow around each, hung over the title's end. */
function drawLanterns(graphics: PdfGraphics): void {
  // Each is x, y and radius. The widest glow, 3.4 * 11 = 37.4 around x = 398, ends at 435.4, just
  // before the stub at 436.
  const lights = [
    [398, 62, 11],
    [356, 34, 7],
    [318, 52, 5],
    [414, 122, 6],
    [372, 160, 4],
  ];
  const brush = new PdfSolidBrush(gold);
  const state = graphics.save();
  for (const [x, y, radius] of lights) {
    // From the widest and faintest to the small, nearly solid core, so the light adds up towards
    // the middle.
    for (const [size, opacity] of [
      [3.4, 0.07],
      [2.5, 0.1],
      [1.7, 0.16],
      [1, 0.95],
    ]) {
      const r = radius * size;
      graphics.setTransparency(opacity);
      graphics.drawEllipse(new PdfRectangle(x - r, y - r, 2 * r, 2 * r), { brush });
    }
  }
  graphics.restore(state);
}

/** Which of a digit's five elements are wide. */
const digits = "00110 10001 01001 11000 00101 10100 01100 00011 10010 01010".split(" ");

/** An interleaved 2 of 5 code: of each pair of digits, one is in the bars and one in the spaces. */
function drawBarcode(graphics: PdfGraphics, number: string, bounds: PdfRectangle): void {
  // The start sign: four narrow elements, bar and space in turn.
  let elements = "0000";
  for (let i = 0; i < number.length; i += 2) {
    // The number needs an even count of digits, as a last one without a partner would throw below.
    // For "40", bars 00101 and spaces 00110 interleave to 0000110110.
    const [bars, spaces] = [digits[Number(number[i])], digits[Number(number[i + 1])]];
    for (let k = 0; k < 5; k++) elements += bars[k] + spaces[k];
  }
  // The stop sign: wide bar, narrow space, narrow bar. Start sign and pairs have even lengths, so
  // it begins with a bar.
  elements += "100";
  const widths = Array.from(elements, (element) => (element === "1" ? 2.5 : 1));
  // Each digit has two wide and three narrow elements, 8 units. Eight digits with start and stop
  // make 64 + 4 + 4.5 = 72.5, so a width of 115 gives about 1.59 per unit.
  const unit = bounds.width / widths.reduce((total, width) => total + width, 0);
  const brush = new PdfSolidBrush(night);
  let { x } = bounds;
  widths.forEach((width, index) => {
    const bar = new PdfRectangle(x, bounds.y, width * unit, bounds.height);
    // Even places are bars. Odd ones are spaces, which draw nothing but still move x on.
    if (index % 2 === 0) graphics.drawRectangle(bar, { brush });
    x += width * unit;
  });
}
