/*
 * Pins down the values that drawing is made of and the exact text they turn into: colours, pens,
 * opacity, paths, matrices and single operators. Most cases build a value, let it write itself
 * through a stream writer and compare the resulting lines, so number formatting and the negated y
 * axis are covered along the way. The rest look at equality, sharing and the state that setters
 * leave behind. The expected strings are exact, so a change in rounding or in the order of
 * operators shows up here.
 */
import { describe, expect, test } from "vitest";
import { latin1Text } from "../../src/bytes.ts";
import { formatMatrix } from "../../src/content/number-format.ts";
import { PdfStreamWriter } from "../../src/content/pdf-stream-writer.ts";
import { PdfPoint, PdfRectangle, PdfTransformationMatrix } from "../../src/geometry.ts";
import { PdfBrushes, PdfSolidBrush } from "../../src/graphics/pdf-brush.ts";
import { PdfColor } from "../../src/graphics/pdf-color.ts";
import { PdfPath } from "../../src/graphics/pdf-path.ts";
import { PdfPen } from "../../src/graphics/pdf-pen.ts";
import { PdfTransparency } from "../../src/graphics/pdf-transparency.ts";
import { PdfName, PdfStream, PdfString } from "../../src/primitives/index.ts";

/** The lines that `draw` writes. */
function lines(draw: (writer: PdfStreamWriter) => void): string[] {
  const stream = new PdfStream();
  draw(new PdfStreamWriter(stream));
  const text = latin1Text(stream.dataStream);
  // A last line without CR LF would be lost in the slice below, so the ending is checked first.
  expect(text).toMatch(/^([^\r\n]*\r\n)*$/);
  return text.split("\r\n").slice(0, -1);
}

const channels = ({ r, g, b, alpha }: PdfColor) => [r, g, b, alpha];

describe("colours", () => {
  // Components outside 0 to 1 are clamped: cyan -1 counts as 0 and magenta 2 as 1. Half values
  // round differently by origin: 0.5 of 255 is 127.5, which becomes 127 from CMYK but 128 from
  // gray.
  test.each([
    [PdfColor.fromCMYK(0, 0, 0, 0), [255, 255, 255, 255]],
    [PdfColor.fromCMYK(0, 0, 0, 1), [0, 0, 0, 255]],
    [PdfColor.fromCMYK(0.5, 0, 1, 0), [127, 255, 0, 255]],
    [PdfColor.fromCMYK(-1, 2, 0, 0), [255, 0, 255, 255]],
    [PdfColor.fromGray(0.5), [128, 128, 128, 255]],
    [PdfColor.fromGray(1.5), [255, 255, 255, 255]],
    [PdfColor.empty(), [0, 0, 0, 0]],
    [PdfBrushes.gold.color, [255, 215, 0, 255]],
    [PdfBrushes.silver.color, [192, 192, 192, 255]],
    [PdfBrushes.gray.color, [128, 128, 128, 255]],
    [PdfBrushes.black.color, [0, 0, 0, 255]],
    [PdfBrushes.white.color, [255, 255, 255, 255]],
  ])("channels %#", (color, expected) => {
    expect(channels(color)).toEqual(expected);
  });

  test("operators follow the channels", () => {
    const color = new PdfColor(255, 128, 0);
    // Channels are divided by 255: 128 / 255 = 0.50196 and, below, 51 / 255 = 0.2. The flag picks
    // the stroking operator RG over the filling one, rg.
    expect(color.getString(false)).toBe("1 0.5019607843137255 0 rg");
    // Changing a channel after the text was asked for shows that no stale text is handed out.
    color.g = 51;
    expect(color.getString(true)).toBe("1 0.2 0 RG");
    expect(new PdfColor(255, 0, 0, 0).getString(false)).toBe("");
  });

  test("equality takes in how the colour was made", () => {
    expect(new PdfColor(1, 2, 3).equals(new PdfColor(1, 2, 3))).toBe(true);
    expect(new PdfColor(1, 2, 3).equals(new PdfColor(1, 2, 3, 4))).toBe(false);
    // Both have the channels 128, 128, 128, 255, yet a gray colour is not equal to an RGB one. The
    // same goes for an empty colour and one made of four zeros.
    expect(PdfColor.fromGray(0.5).equals(new PdfColor(128, 128, 128))).toBe(false);
    expect(PdfColor.empty().equals(new PdfColor(0, 0, 0, 0))).toBe(false);
  });

  test("a channel that is set fills an empty colour", () => {
    const color = PdfColor.empty();
    color.r = 10;
    // Setting one channel is enough to end the empty state, though the alpha stays at 0.
    expect(color.isEmpty).toBe(false);
    expect(color.alpha).toBe(0);
  });

  test("named brushes are shared until they are disposed of", () => {
    const { gold } = PdfBrushes;
    expect(PdfBrushes.gold).toBe(gold);
    // Disposal drops the shared brushes, so the next access makes a new object. A brush fetched
    // earlier is then no longer the shared one.
    PdfBrushes.dispose();
    expect(PdfBrushes.gold).not.toBe(gold);
  });
});

describe("pens and brushes", () => {
  const red = new PdfColor(255, 0, 0);

  test("a dash style brings its pattern once", () => {
    const pen = new PdfPen(red);
    pen.dashStyle = "dash";
    expect(pen.dashPattern).toEqual([3, 1]);
    pen.dashPattern = [5, 5];
    // The style is already "dash", so setting it again must not put [3, 1] over the caller's own
    // pattern. Changing to "custom" keeps that pattern too.
    pen.dashStyle = "dash";
    pen.dashStyle = "custom";
    expect(pen.dashPattern).toEqual([5, 5]);
  });

  test("pens are equal when they draw the same", () => {
    const make = (dashPattern: number[], width?: number) =>
      new PdfPen(new PdfColor(255, 0, 0), { width, dashPattern });
    expect(make([3, 1, 1, 1]).equals(make([3, 1, 1, 1]))).toBe(true);
    expect(make([3, 1, 1, 1]).equals(make([3, 2, 1, 1]))).toBe(false);
    expect(make([3, 1]).equals(make([3, 1], 2))).toBe(false);
    // Colour and dashes agree here, but a pen made from a brush still differs from one made from a
    // colour.
    expect(make([]).equals(PdfPen.fromBrush(new PdfSolidBrush(red)))).toBe(false);
  });

  test("a pen is selected with all that it says", () => {
    const pen = new PdfPen(red, { width: 2, dashStyle: "dash" });
    // Dash lengths are counted in pen widths: [3, 1] at width 2 is written as [6 2].
    expect(lines((writer) => pen.monitorChanges(writer))).toEqual([
      "[6 2] 0 d",
      "2 w",
      "0 j",
      "0 J",
      "1 0 0 RG",
    ]);
    // A solid pen writes its empty pattern as well; otherwise the dashes of an earlier pen would
    // stay in force.
    expect(lines((writer) => new PdfPen(red).monitorChanges(writer))[0]).toBe("[] 0 d");
  });

  test("opacity and blend mode", () => {
    const { element } = new PdfTransparency({ stroke: 0.5, fill: 0.25, mode: "multiply" });
    // CA is the opacity of strokes and ca that of fills, so mixing up the two keys would swap the
    // values.
    expect([element.getNumber("CA"), element.getNumber("ca")]).toEqual([0.5, 0.25]);
    expect(element.getName("BM")).toBe("Multiply");
    expect(() => new PdfTransparency({ stroke: -0.1, fill: 1, mode: "normal" })).toThrow(
      "The value cannot be less then zero.",
    );
  });
});

describe("paths", () => {
  const rectangle = new PdfRectangle(10, 20, 100, 50);

  test("figures and their bounds", () => {
    const path = new PdfPath();
    path.addRectangle(rectangle);
    path.addRectangle(new PdfRectangle(10, 80, 50, 20));
    // The union spans y from 20 to 80 + 20 = 100, hence the height of 80. A path without points
    // gives a zero rectangle.
    expect(path.getBounds()).toEqual(new PdfRectangle(10, 20, 100, 80));
    expect(lines((writer) => path.buildUpPath(writer)).slice(0, 6)).toEqual([
      "10 -20 m",
      "110 -20 l",
      "110 -70 l",
      "10 -70 l",
      "h",
      "10 -80 m",
    ]);
    expect(new PdfPath().getBounds()).toEqual(new PdfRectangle(0, 0, 0, 0));
  });

  test("lines join where they meet", () => {
    const path = new PdfPath();
    // Closing a figure that has no points leaves the path as it was, so the first line below still
    // begins with "start".
    path.closeFigure();
    path.addLines([new PdfPoint(0, 0), new PdfPoint(10, 0), new PdfPoint(10, 10)]);
    path.addLine(new PdfPoint(20, 10), new PdfPoint(30, 10));
    // The added line starts at (20, 10), away from the last point (10, 10). Its first point
    // becomes a line, not a new start, so the figure stays connected.
    expect(path.pointTypes).toEqual(["start", "line", "line", "line", "line"]);
  });

  test("an ellipse is four curves", () => {
    const path = new PdfPath();
    path.addEllipse(new PdfRectangle(10, 10, 100, 50));
    // The curves start at the rightmost point and go by way of the bottom. Control points lie
    // about 0.5523 of a radius away: 35 + 0.5523 * 25 = 48.81 and 60 + 0.5523 * 50 = 87.61.
    expect(lines((writer) => path.buildUpPath(writer))).toEqual([
      "110 -35 m",
      "110 -48.81 87.61 -60 60 -60 c",
      "32.39 -60 10 -48.81 10 -35 c",
      "10 -21.19 32.39 -10 60 -10 c",
      "87.61 -10 110 -21.19 110 -35 c",
      "h",
    ]);
  });

  // One curve covers at most 90 degrees, so 100 degrees need two. Positive sweeps go clockwise on
  // the page: from the right end, 90 leads to the bottom (60, 70) and -90 to the top (60, 20).
  test.each([
    { sweep: 0, curves: 0, end: undefined },
    { sweep: 90, curves: 1, end: new PdfPoint(60, 70) },
    { sweep: -90, curves: 1, end: new PdfPoint(60, 20) },
    { sweep: 100, curves: 2, end: undefined },
    { sweep: -180, curves: 2, end: new PdfPoint(10, 45) },
  ])("an arc of $sweep degrees", ({ sweep, curves, end }) => {
    const path = new PdfPath();
    path.addArc(rectangle, 0, sweep);
    // The start point is followed by three points a curve. A sweep of 0 adds nothing, not even the
    // start.
    expect(path.points.length).toBe(curves === 0 ? 0 : 1 + 3 * curves);
    if (!end) return;
    const last = path.points[path.points.length - 1];
    expect(last.x).toBeCloseTo(end.x);
    expect(last.y).toBeCloseTo(end.y);
  });

  test("a curve that lacks points is refused", () => {
    const path = new PdfPath();
    // Six numbers are three points, while a curve needs four: its start, two controls and its end.
    // Adding them is accepted; the error comes when the path is written.
    path.addPoints([0, 0, 1, 1, 2, 2], "bezier3");
    expect(() => lines((writer) => path.buildUpPath(writer))).toThrow("Malforming path.");
  });
});

describe("matrices", () => {
  // Taken off the class like this, the functions run without a "this" and must not depend on one.
  const { identity, placing, rotation, skew } = PdfTransformationMatrix;

  // Whole numbers have no decimals, and others have two where these suffice: 0.1 + 0.2 becomes
  // 0.30. Finer scales keep up to six, as 1 / 3 shows. The cosine of 90 degrees, about 6e-17 in
  // floating point, must not appear with an exponent, which PDF numbers cannot have.
  test.each([
    [identity, "1 0 0 1 0 0 "],
    [placing(0, 842), "1 0 0 1 0 842 "],
    [placing(0.5, -10.25), "1 0 0 1 0.50 -10.25 "],
    [placing(0, 0, 0.125, 1 / 3), "0.125 0 0 0.333333 0 0 "],
    [placing(0, 0, 0.002, 0.1 + 0.2), "0.002 0 0 0.30 0 0 "],
    [rotation(90), "-0 1 -1 -0 0 0 "],
    [skew(0, 45), "1 0 1 1 0 0 "],
  ])("numbers %#", (value, text) => {
    expect(formatMatrix(value)).toBe(text);
  });

  test("the next matrix is applied to what the first one gives", () => {
    // Moving comes first and scaling second, so the offsets are scaled too: (1, 1) moves to (11,
    // 21) and ends at (22, 63).
    const both = placing(10, 20).multiply(placing(0, 0, 2, 3));
    expect(both.elements).toEqual([2, 0, 0, 3, 20, 60]);
    expect(both.transform(new PdfPoint(1, 1))).toEqual(new PdfPoint(22, 63));
  });
});

describe("operators", () => {
  const name = new PdfName("F 1");

  // The space in the name is written as #20, so "F 1" becomes /F#201. Rectangles and line moves
  // negate y. A PdfString has its parentheses escaped, whereas a byte array goes in as it is: 40
  // stays a bare parenthesis.
  test.each<[(writer: PdfStreamWriter) => void, string[]]>([
    [(w) => w.writeComment("Clip margins."), ["% Clip margins."]],
    [(w) => w.appendRectangle(10.5, 0.25, 100, 50), ["10.50 -0.25 100 -50 re"]],
    [(w) => w.closeFillPath(true), ["h", "f*"]],
    [(w) => w.clipPath(false), ["W n"]],
    [(w) => w.setFont(name, 12), ["/F#201 12.00 Tf"]],
    [(w) => w.setGraphicsState(name), ["/F#201 gs"]],
    [(w) => w.setColorSpace(new PdfName("DeviceRGB"), true), ["/DeviceRGB CS"]],
    [(w) => w.startNextLine(), ["T*"]],
    [(w) => w.startNextLine(3, 2), ["3 -2 Td"]],
    [(w) => w.setWordSpacing(1.23456), ["1.23 Tw"]],
    [(w) => w.showNextLineText(new PdfString("a(b)")), ["(a\\(b\\))'"]],
    [(w) => w.showNextLineText(Uint8Array.of(40, 200)), ["((\u00c8)'"]],
    [(w) => w.setColorAndSpace(PdfColor.empty(), true), []],
  ])("operator %#", (draw, expected) => {
    expect(lines(draw)).toEqual(expected);
  });

  test("a graphics state needs a name", () => {
    expect(() => lines((writer) => writer.setGraphicsState(new PdfName("")))).toThrow(
      "dictionary name cannot be empty",
    );
  });
});
