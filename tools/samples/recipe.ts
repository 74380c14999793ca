/*
 * Lays out a recipe on a single small page, with two plums and a leaf drawn from plain shapes.
 * Background and pictures are painted before the text, since later drawing covers earlier. The
 * ingredients stand in rows of equal height, while each step of the method begins where the
 * wrapped text of the one before has ended. The two picture functions move and turn the coordinate
 * system for themselves and put it back before they return.
 */
import {
  PdfDocument,
  type PdfGraphics,
  PdfPath,
  PdfPen,
  PdfPoint,
  PdfRectangle,
  PdfSize,
  PdfSolidBrush,
} from "@paperlon/engine";
import { rgb, textStyle, writeLine, writeText } from "./text.ts";

const plum = rgb(0x6b2346);
const ink = rgb(0x3a2a2e);
const title = textStyle("timesRoman", 38, plum);
const intro = textStyle("timesRoman", 13, ink, { style: "italic" });
const heading = textStyle("helvetica", 8, plum, { style: "bold", tracking: 1.2 });
const text = textStyle("timesRoman", 12, ink);
const strong = textStyle("timesRoman", 12, plum, { style: "bold" });

const ingredients = [
  ["600 g", "ripe plums"],
  ["180 g", "soft butter"],
  ["150 g", "sugar"],
  ["3", "eggs"],
  ["200 g", "flour"],
  ["80 g", "ground almonds"],
  ["2 tsp", "baking powder"],
  ["1", "lemon, its zest"],
  ["1 pinch", "salt"],
  ["2 tbsp", "flaked almonds"],
];

const steps = [
  "Heat the oven to 180 °C. Butter and flour a round tin of 24 cm.",
  "Halve and stone the plums.",
  "Beat butter and sugar until pale, then stir in the eggs, one after the other.",
  "Mix flour, ground almonds, baking powder, zest and salt. Fold them in.",
  "Spread the batter in the tin. Press in the plums, cut side up, close together.",
  "Scatter the flaked almonds on top and bake for 45 to 50 minutes, until a skewer comes out clean.",
];

export function makeRecipe(): PdfDocument {
  const document = new PdfDocument();
  document.pageSettings.size = new PdfSize(420, 595);
  document.pageSettings.setMargins(0);
  const { graphics } = document.pages.add();
  const paper = new PdfRectangle(0, 0, 420, 595);
  graphics.drawRectangle(paper, { brush: new PdfSolidBrush(rgb(0xfdf8f1)) });

  // The order is the depth: the first plum covers part of the leaf, and the second part of the
  // first.
  drawLeaf(graphics, 318, 50, 44, -24);
  drawPlum(graphics, 308, 88, 72);
  drawPlum(graphics, 356, 106, 60);
  writeLine(graphics, "Plum cake", title, 36, 92);
  writeText(
    graphics,
    "Aunt Ilse’s, for the last warm days of September. Better still on the second day.",
    intro,
    { x: 36, width: 216, leading: 17 },
    120,
  );

  const top = 200;
  writeLine(graphics, "FOR 12 SLICES", heading, 36, top);
  writeLine(graphics, "METHOD", heading, 180, top);
  const rule = new PdfPen(rgb(0xd9b9c5), { width: 0.75 });
  graphics.drawLine(rule, new PdfPoint(36, top + 9), new PdfPoint(160, top + 9));
  graphics.drawLine(rule, new PdfPoint(180, top + 9), new PdfPoint(384, top + 9));

  ingredients.forEach(([amount, name], index) => {
    // Each name must fit on one line, as the rows are a fixed 23 apart: the first baseline is 229,
    // the tenth 436.
    const baseline = top + 29 + index * 23;
    writeLine(graphics, amount, strong, 36, baseline);
    writeLine(graphics, name, text, 80, baseline);
  });
  let baseline = top + 29;
  steps.forEach((step, index) => {
    writeLine(graphics, `${index + 1}`, strong, 180, baseline);
    // The returned baseline already allows for the wrapped lines, so a longer step pushes down
    // those after it. The 12 is the gap between steps.
    baseline = writeText(graphics, step, text, { x: 196, width: 188, leading: 16 }, baseline) + 12;
  });
  const tip = "Out of season, apricots or apples do just as well.";
  writeLine(graphics, tip, intro, 36, 556);
  return document;
}

/** A plum of the given height with its middle at (x, y), lit from the upper left. */
function drawPlum(graphics: PdfGraphics, x: number, y: number, height: number): void {
  // Shift, rotation and transparency all last until the state is restored. Without that, whatever
  // is drawn next would be moved, tilted and faint as well.
  const state = graphics.save();
  graphics.translateTransform(x, y);
  graphics.rotateTransform(12);
  // Takes its middle and size as fractions of the plum's height, measured from the plum's own
  // middle. For a height of 72 the full body is 61.92 wide and 72 high and begins at (-30.96,
  // -36).
  const ellipse = (middleX: number, middleY: number, size: number) =>
    new PdfRectangle(
      (middleX - 0.43 * size) * height,
      (middleY - 0.5 * size) * height,
      0.86 * size * height,
      size * height,
    );
  const stalk = new PdfPen(rgb(0x7a5a3a), { width: 0.035 * height });
  // The leftmost point of this ellipse, at 180 degrees, is (0, -0.5), the top of the plum, so the
  // stalk grows from there. The body is painted afterwards, over its foot.
  graphics.drawArc(ellipse(0.43, -0.5, 1), 180, 40, stalk);
  graphics.drawEllipse(ellipse(0, 0, 1), { brush: new PdfSolidBrush(rgb(0x54193a)) });
  graphics.setTransparency(0.05);
  const light = new PdfSolidBrush(rgb(0xe7a3c4));
  // Each ellipse lies within the one before, as it shrinks faster than it shifts to the upper
  // left, and the layers add up to a highlight there. The last has a size of 0.15; at step 20
  // nothing would be left.
  for (let step = 1; step < 18; step++) {
    graphics.drawEllipse(ellipse(-0.0125 * step, -0.015 * step, 1 - 0.05 * step), { brush: light });
  }
  graphics.restore(state);
}

/** A leaf that points from (x, y) in the direction of an angle. */
function drawLeaf(
  graphics: PdfGraphics,
  x: number,
  y: number,
  length: number,
  angle: number,
): void {
  const state = graphics.save();
  graphics.translateTransform(x, y);
  graphics.rotateTransform(angle);
  // Two arcs of a third of a circle meet at both ends.
  const radius = length / Math.sqrt(3);
  // Both circles pass through (0, 0) and (length, 0), for a chord of 120 degrees is as long as the
  // radius times the root of 3. Their middles lie half a radius to either side of the axis.
  const circle = (middleY: number) =>
    new PdfRectangle(length / 2 - radius, middleY - radius, 2 * radius, 2 * radius);
  const path = new PdfPath();
  // Runs over the upper side from the stem to the tip; the next arc runs back along the lower
  // side, so the outline closes.
  path.addArc(circle(radius / 2), 210, 120);
  path.addArc(circle(-radius / 2), 30, 120);
  graphics.drawPath(path, { brush: new PdfSolidBrush(rgb(0x7d9461)) });
  const vein = new PdfPen(rgb(0x5f7647), { width: 0.8 });
  graphics.drawLine(vein, new PdfPoint(0, 0), new PdfPoint(0.9 * length, 0));
  graphics.restore(state);
}
