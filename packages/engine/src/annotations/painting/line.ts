// ISO 32000-2, 12.5.6.7: line annotations.

import { PdfPoint, PdfRectangle } from "../../geometry.ts";
import { PdfSolidBrush } from "../../graphics/pdf-brush.ts";
import { PdfColor } from "../../graphics/pdf-color.ts";
import type { PdfGraphics } from "../../graphics/pdf-graphics.ts";
import { readShortText } from "../../lettering/read-text.ts";
import type { TextFonts } from "../../lettering/text-fonts.ts";
import type { PdfDictionary } from "../../primitives/index.ts";
import { type Appearance, readColor } from "../annotation-entries.ts";
import { drawAppearance, readLineTools, toPoints } from "./drawing.ts";
import {
  angleBetween,
  drawLineEnding,
  type LineEnd,
  move,
  readLineEndings,
  shapeEnding,
} from "./line-endings.ts";

/** Whether a line's text interrupts it or stands above it. */
export type PdfLineCaptionType = "inline" | "top";

/**
 * Without the entry the text is inline. The name must match exactly: anything but "Inline" puts
 * the text above the line.
 */
export function readCaptionType(annotation: PdfDictionary): PdfLineCaptionType {
  const type = annotation.getName("CP") ?? "Inline";
  return type === "Inline" ? "inline" : "top";
}

/** Free space around a line. */
const margin = 8;

/**
 * A straight line, which may stand off from the two points it measures, joined to them by leader lines, with a text along
 * it.
 */
export function paintLine(annotation: PdfDictionary, fonts: TextFonts): Appearance | undefined {
  // Exactly two points are accepted: six numbers are refused, while a lone fifth is dropped by
  // toPoints.
  const [from, to, ...others] = toPoints(annotation.getArray("L"));
  if (!from || !to || others.length > 0) return undefined;
  const tools = readLineTools(annotation);
  const angle = angleBetween(from, to);
  const leader = annotation.getNumber("LL") ?? 0;
  const gap = annotation.getNumber("LLO") ?? 0;
  // The side of the line to which it is moved: its left, unless the leader lines are negative.
  const side = leader < 0 ? angle + 90 : angle - 90;
  const length = Math.abs(leader);
  // The sign of the leader is already in the side, so only its length counts here. From (0, 0) to
  // (100, 0) with a leader of 20 and a gap of 5, the side is -90 degrees and the line moves to y =
  // -25, which is above.
  const [start, end] = [from, to].map((point) => move(point, side, length + gap));
  const [begin, finish] = readLineEndings(annotation);
  // Each angle must lead into the line, so the one at the far end is turned by 180 degrees.
  const ends: LineEnd[] = [
    { point: start, angle, style: begin },
    { point: end, angle: angle + 180, style: finish },
  ];
  // Each leader line runs from the gap beside the measured point to a little past the moved line.
  // In the example above, with an extension of 3, it goes from y = -5 to y = -28.
  const leaders = ends.map(({ point }) => [
    move(point, side, -length),
    move(point, side, annotation.getNumber("LLE") ?? 0),
  ]);
  // The caption is measured before anything is drawn, because the bounds and the break in the line
  // depend on its size.
  const caption = placeCaption(annotation, fonts, start, end);

  const corners = ends.flatMap((each) => shapeEnding(each, tools.width));
  // These are the points that strokes run through, without their thickness; the margin added below
  // leaves room around them.
  const drawn = PdfRectangle.around([start, end, ...leaders.flat(), ...corners]);
  const bounds = caption ? drawn.union(caption.bounds) : drawn;
  return drawAppearance(annotation, bounds.inset(-margin), (graphics) => {
    const { pen } = tools;
    if (pen) {
      // shapeEnding sets the tip of these two arrows one line width inside the end. The line
      // starts there as well, so that it does not stick out past the tip.
      const [first, last] = ends.map(({ point, angle: inward, style }) =>
        move(point, inward, style === "openArrow" || style === "closedArrow" ? tools.width : 0),
      );
      // Both are measured from the middle. For a line of 100, a caption of 30 and a pen of 1, half
      // is 50 and space is 16, so each piece stops 34 from its end. If the caption needs the whole
      // length, no piece is drawn, but the endings and leader lines still are.
      const half = Math.hypot(end.x - start.x, end.y - start.y) / 2;
      const space = caption?.isInline ? caption.width / 2 + tools.width : 0;
      if (space === 0) graphics.drawLine(pen, first, last);
      else if (space < half) {
        graphics.drawLine(pen, first, move(start, angle, half - space));
        // The angle leads away from the start, so the negative distance goes back from the end
        // into the line.
        graphics.drawLine(pen, last, move(end, angle, space - half));
      }
      // Without a leader or an extension both points coincide, and there is nothing to draw.
      for (const [near, far] of leaders) if (!near.equals(far)) graphics.drawLine(pen, near, far);
    }
    // The endings come after the line, so that a filled one covers the part of the line beneath
    // it.
    for (const each of ends) drawLineEnding(graphics, each, tools);
    caption?.draw(graphics);
  });
}

interface Caption {
  readonly isInline: boolean;
  readonly width: number;
  /** What the text may cover, however it is turned. */
  readonly bounds: PdfRectangle;
  draw(graphics: PdfGraphics): void;
}

/** The text along a line that asks for one. */
function placeCaption(
  annotation: PdfDictionary,
  fonts: TextFonts,
  start: PdfPoint,
  end: PdfPoint,
): Caption | undefined {
  // Line breaks become spaces, since the caption is drawn as a single line.
  const text = readShortText(annotation.get("Contents")).replace(/\s+/g, " ");
  if (text === "" || annotation.getBoolean("Cap") !== true) return undefined;
  const font = fonts.get("Helv").forText(text);
  // The size has to be set before measuring, as the width decides both the break in the line and
  // where the text starts.
  font.helper.setSize(10);
  const { width, height } = font.measureString(text);
  const color = readColor(annotation, "IC") ?? readColor(annotation, "C") ?? new PdfColor(0, 0, 0);
  const isInline = readCaptionType(annotation) === "inline";
  const middle = new PdfPoint((start.x + end.x) / 2, (start.y + end.y) / 2);
  // The bounds are a square around the middle, so they hold at any angle. A text 30 wide and 12
  // high gets 27 each way, while its farthest corner is about 19 away.
  return {
    isInline,
    width,
    bounds: new PdfRectangle(middle.x, middle.y, 0, 0).inset(-width / 2 - height),
    draw(graphics) {
      const state = graphics.save();
      // With the origin at the middle of the line, the text turns about that point, and its
      // location is relative to it.
      graphics.translateTransform(middle.x, middle.y);
      graphics.rotateTransform(angleBetween(start, end));
      // Inline text is centred on the line; otherwise its box rests on the line with its lower
      // edge.
      const location = new PdfPoint(-width / 2, isInline ? -height / 2 : -height);
      graphics.drawString(text, font, { brush: new PdfSolidBrush(color), location });
      graphics.restore(state);
    },
  };
}
