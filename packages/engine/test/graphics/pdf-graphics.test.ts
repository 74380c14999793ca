/*
 * Checks which operators a graphics object adds to a template's content stream, and which entries
 * it makes in the resources. Most tests draw on a new template and compare the lines that follow
 * its opening transformation. The others follow what the surface remembers from call to call: the
 * selected colour, saved states and opacity. These depend on the order of drawing, because a
 * setting is written when it differs from the one in force.
 */
import { describe, expect, test } from "vitest";
import { latin1Text } from "../../src/bytes.ts";
import { PdfPoint, PdfRectangle, PdfSize } from "../../src/geometry.ts";
import { PdfSolidBrush } from "../../src/graphics/pdf-brush.ts";
import { PdfColor } from "../../src/graphics/pdf-color.ts";
import type { PdfGraphics } from "../../src/graphics/pdf-graphics.ts";
import { PdfPath } from "../../src/graphics/pdf-path.ts";
import { PdfPen } from "../../src/graphics/pdf-pen.ts";
import { PdfTemplate } from "../../src/graphics/pdf-template.ts";

const red = new PdfSolidBrush(new PdfColor(255, 0, 0));
/**
 * Equal to the first red but another object, which tells a comparison by colour from one by
 * identity.
 */
const otherRed = new PdfSolidBrush(new PdfColor(255, 0, 0));
const blue = new PdfSolidBrush(new PdfColor(0, 0, 255));
const pen = new PdfPen(new PdfColor(0, 255, 0), { width: 2 });
const empty = new PdfSolidBrush(PdfColor.empty());
const box = new PdfRectangle(10, 20, 30, 40);
const penLines = ["[] 0 d", "2 w", "0 j", "0 J", "0 1 0 RG"];
const colorSpace = ["/DeviceRGB CS", "/DeviceRGB cs"];

/** What drawing adds to a new template, line by line; names are written as "name". */
function linesOf(draw: (graphics: PdfGraphics) => void): string[] {
  const template = new PdfTemplate(100, 50);
  const graphics = template.graphics!;
  // Asking for the graphics writes the transformation of the origin, so the start is measured
  // after that and leaves it out.
  const start = template.element.dataStream.length;
  draw(graphics);
  const text = latin1Text(template.element.dataStream.subarray(start));
  // Resource names are made up of 36 hexadecimal digits and hyphens and cannot be foreseen, so one
  // word stands in for all of them.
  return text
    .replace(/\/[0-9a-f-]{36}/g, "name")
    .split("\r\n")
    .slice(0, -1);
}

test("a template begins with its origin at the top left", () => {
  const template = new PdfTemplate(100, 50);
  expect(template.element.containsKey("Resources")).toBe(false);
  // Reading the property is what counts: the first access creates the graphics and writes the two
  // lines below. The shift by 50, the template's height, puts y 0 at the top edge.
  template.graphics;
  expect(latin1Text(template.element.dataStream)).toBe(
    "% Change co-ordinate system to left/top.\r\n1 0 0 1 0 50 cm\r\n",
  );
});

describe("shapes end their path by what they are drawn with", () => {
  const path = new PdfPath();
  path.addLine(new PdfPoint(1, 2), new PdfPoint(3, 4));
  // A fill ends in f, a stroke in S, both together in B, and a shape without a visible tool in n,
  // which drops the path. The polygon is closed by h, while a line and an open path are not.
  test.each<[string, (graphics: PdfGraphics) => void, string[]]>([
    ["filled", (g) => g.drawRectangle(box, { brush: red }), ["1 0 0 rg", "10 -20 30 -40 re", "f"]],
    ["stroked", (g) => g.drawRectangle(box, { pen }), [...penLines, "10 -20 30 -40 re", "S"]],
    [
      "both",
      (g) => g.drawRectangle(box, { pen, brush: red }),
      [...penLines, "1 0 0 rg", "10 -20 30 -40 re", "B"],
    ],
    [
      "with an empty colour",
      (g) => g.drawRectangle(box, { brush: empty }),
      ["10 -20 30 -40 re", "n"],
    ],
    [
      "a polygon",
      (g) => g.drawPolygon([new PdfPoint(1, 1), new PdfPoint(2, 1)], { brush: red }),
      ["1 0 0 rg", "1 -1 m", "2 -1 l", "h", "f"],
    ],
    [
      "a line",
      (g) => g.drawLine(pen, new PdfPoint(0, 1), new PdfPoint(5, 1)),
      [...penLines, "0 -1 m", "5 -1 l", "S"],
    ],
    ["a path", (g) => g.drawPath(path, { pen }), [...penLines, "1 -2 m", "3 -4 l", "S"]],
  ])("%s", (_, draw, lines) => {
    // The colour spaces come first, once, and even for a brush whose colour is empty.
    expect(linesOf(draw)).toEqual([...colorSpace, ...lines]);
  });

  test("nothing", () => {
    expect(linesOf((g) => g.drawArc(box, 0, 0, pen))).toEqual([]);
    expect(linesOf((g) => g.drawPolygon([], { brush: red }))).toEqual([]);
    // Without a pen or brush the path is still written and then dropped, but no colour space is
    // selected, unlike with an empty brush.
    expect(linesOf((g) => g.drawRectangle(box, {}))).toEqual(["10 -20 30 -40 re", "n"]);
  });
});

test("a brush is selected only when the surface has another colour", () => {
  const changing = new PdfSolidBrush(new PdfColor(0, 255, 0));
  const fills = linesOf((graphics) => {
    graphics.drawRectangle(box, { brush: red });
    graphics.drawRectangle(box, { brush: otherRed });
    const state = graphics.save();
    graphics.save();
    graphics.drawRectangle(box, { brush: blue });
    // Going back to the outer state closes both saves, hence two Q. The next two calls find
    // nothing left to restore and write nothing.
    graphics.restore(state);
    graphics.restore(state);
    graphics.restore();
    // After the restore the surface has red again, so no operator is needed.
    graphics.drawRectangle(box, { brush: red });
    graphics.drawRectangle(box, { brush: changing });
    // The brush is the same object as before, so the surface must notice the change by comparing
    // colours.
    changing.color = blue.color;
    graphics.drawRectangle(box, { brush: changing });
  });
  const selections = fills.filter((line) => /rg$|^[qQ]$/.test(line));
  const [first, last] = [["1 0 0 rg"], ["0 1 0 rg", "0 0 1 rg"]];
  expect(selections).toEqual([...first, "q", "q", "0 0 1 rg", "Q", "Q", ...last]);
  // A state is tied to the graphics object that saved it, so that one surface cannot unwind the
  // stack of another.
  const foreign = new PdfTemplate(1, 1).graphics!.save();
  expect(() => linesOf((graphics) => graphics.restore(foreign))).toThrow(
    "The graphics state belongs to another graphics object",
  );
});

// Because y grows downwards, the shift is negated and a quarter turn runs clockwise. The template
// is scaled by 12.5 / 100 = 0.125 and 100 / 50 = 2, and its lower edge lies at 20 + 100 = 120. The
// q and Q around it keep this matrix from affecting later drawing.
test.each<[string, (graphics: PdfGraphics) => void, string[]]>([
  ["translation", (g) => g.translateTransform(10, 20), ["1 0 0 1 10 -20 cm"]],
  ["rotation", (g) => g.rotateTransform(90), ["-0 -1 1 -0 0 0 cm"]],
  ["clip", (g) => g.setClip(box, "alternate"), ["10 -20 30 -40 re", "W* n"]],
  [
    "template",
    (g) =>
      g.drawPdfTemplate(new PdfTemplate(100, 50), new PdfPoint(10, 20), new PdfSize(12.5, 100)),
    ["q", "0.125 0 0 2 10 -120 cm", "name Do", "Q"],
  ],
])("%s", (_, draw, lines) => expect(linesOf(draw)).toEqual(lines));

test("resources name each object once", () => {
  const template = new PdfTemplate(100, 50);
  const graphics = template.graphics!;
  const stamp = new PdfTemplate(10, 10);
  graphics.drawPdfTemplate(stamp, new PdfPoint(0, 0));
  graphics.drawPdfTemplate(stamp, new PdfPoint(10, 0));
  graphics.setTransparency(0.5);
  graphics.setTransparency(0.5);
  graphics.setTransparency(0.5, "multiply");
  const { resources } = graphics.helper;
  expect(resources.getDictionary("XObject")!.count).toBe(1);
  // Three calls make two states: opacity 0.5 alone is reused, and the blend mode calls for one of
  // its own.
  expect(resources.getDictionary("ExtGState")!.count).toBe(2);
  expect(resources.getArray("ProcSet")!.elements.join(" ")).toBe(
    "/PDF /ImageB /ImageC /ImageI /Text",
  );
});

test("a colour's alpha is its opacity, and what was set for all holds again after it", () => {
  const template = new PdfTemplate(100, 50);
  const graphics = template.graphics!;
  // An alpha of 51 is an opacity of 51 / 255 = 0.2.
  const glass = new PdfColor(0, 0, 255, 51);
  const tools = [{ brush: red }, { brush: new PdfSolidBrush(glass) }, { pen: new PdfPen(glass) }];
  graphics.drawRectangle(box, tools[1]);
  graphics.setTransparency(0.5);
  for (const each of [...tools, ...tools]) graphics.drawRectangle(box, each);
  graphics.drawPdfTemplate(new PdfTemplate(10, 10), new PdfPoint(0, 0));

  const states = graphics.helper.resources.getDictionary("ExtGState")!;
  // Collects the names in the order in which they were selected, so that each can be looked up for
  // its pair of stroke and fill opacity.
  const selected = latin1Text(template.element.dataStream).matchAll(/\/(\S+) gs/g);
  const opacities = Array.from(selected, ([, name]) =>
    ["CA", "ca"].map((key) => states.getDictionary(name)!.getNumber(key)),
  );
  const [both, fill, stroke] = [
    [0.5, 0.5],
    [0.5, 0.2],
    [0.2, 0.5],
  ];
  // Before any general setting, the other opacity is 1. After it, the glass colour's 0.2 replaces
  // 0.5 for its own operation instead of being multiplied with it. The first red adds no entry,
  // since 0.5 is already in force; the second red and the template each bring 0.5 back.
  expect(opacities).toEqual([[1, 0.2], both, fill, stroke, both, fill, stroke, both]);
});

test("a template that is reset starts anew", () => {
  const template = new PdfTemplate(100, 50);
  template.graphics!.setTransparency(0.5);
  template.reset(new PdfSize(200, 100));
  expect(template.element.getArray("BBox")!.toNumbers()).toEqual([0, 0, 200, 100]);
  // The opacity state from before the reset would be a second entry here, so a count of 1 shows
  // that the resources were made anew.
  expect(template.element.getDictionary("Resources")!.count).toBe(1);
  expect(latin1Text(template.element.dataStream)).toContain("1 0 0 1 0 100 cm");
  // A template taken from an existing stream cannot be drawn on, so resetting it is refused.
  expect(() => PdfTemplate.fromPdfStream(template.element).reset()).toThrow("can't be drawn");
});
