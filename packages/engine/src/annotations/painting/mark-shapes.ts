import { PdfPoint, type PdfRectangle, turnBox } from "../../geometry.ts";
import { type PdfPageRotateAngle, toDegrees } from "../../pages/pdf-page-settings.ts";

export type PdfTextMarkupAnnotationType = "highlight" | "underline" | "squiggly" | "strikethrough";

/** A shape in the form that SVG, a canvas and `PdfPath.fromData` take. */
export interface MarkShape {
  /** The commands M, L, C and Z with absolute coordinates. */
  readonly path: string;
  /** The width of the line along the path; without one the path is filled. */
  readonly lineWidth?: number;
}

/**
 * Marks lines of text, whose boxes are given as they lie on the unturned page, y growing down. Readers see the page
 * turned, so a line's lower edge is the one that is lowest then.
 */
export function shapeMark(
  type: PdfTextMarkupAnnotationType,
  lines: readonly PdfRectangle[],
  rotation: PdfPageRotateAngle = "rotateAngle0",
): MarkShape[] {
  const readingRotation = findReadingRotation(lines, rotation);
  const shapes = lines.map((line) => shapeLine(type, line, readingRotation));
  // The boxes of two lines may overlap, and a highlight must not be darker there.
  return type === "highlight" ? [{ path: shapes.map(({ path }) => path).join("") }] : shapes;
}

/** How many times as high as wide a line is that can only be text on its side: a narrow letter is 5 times as high. */
const leastSlimness = 6;

/** How the page is turned when the lines can be read: as it is seen, unless they stand on their side then. */
function findReadingRotation(
  lines: readonly PdfRectangle[],
  rotation: PdfPageRotateAngle,
): PdfPageRotateAngle {
  const isTurnedOnSide = rotation === "rotateAngle90" || rotation === "rotateAngle270";
  const isOnSide = lines.some(({ width, height }) => {
    const slimness = isTurnedOnSide ? width / height : height / width;
    return slimness >= leastSlimness && slimness < Number.POSITIVE_INFINITY;
  });
  if (!isOnSide) return rotation;
  // Then it is either the page that was turned, or text that leads upward.
  if (isTurnedOnSide) return "rotateAngle0";
  return rotation === "rotateAngle0" ? "rotateAngle90" : "rotateAngle270";
}

function shapeLine(
  type: PdfTextMarkupAnnotationType,
  line: PdfRectangle,
  rotation: PdfPageRotateAngle,
): MarkShape {
  const { size, matrix } = turnBox(line, toDegrees(rotation));
  const { width, height } = size;
  const toPage = matrix.inverse;
  const join = (...points: readonly [x: number, y: number][]) => {
    const places = points.map(([x, y]) => toPage.transform(new PdfPoint(x, y)));
    return `M${places.map(({ x, y }) => `${x} ${y}`).join("L")}`;
  };
  const across = (at: number) => join([0, at], [width, at]);
  switch (type) {
    case "highlight":
      return { path: `${join([0, 0], [width, 0], [width, height], [0, height])}Z` };
    case "underline":
      return { path: across((height * 5) / 6), lineWidth: height * 0.05 };
    case "strikethrough":
      return { path: across(height / 2), lineWidth: height * 0.05 };
    case "squiggly":
      return { path: join(...zigzag(width, height)), lineWidth: height * 0.02 };
  }
}

/** More than any line of text has: beyond it the waves are too small to see. */
const maxWaves = 2000;

function zigzag(width: number, height: number): [x: number, y: number][] {
  const low = height * 0.98;
  const count = Math.max(1, Math.round((8 * width) / height));
  // A line without height has no room for waves, and would get them without end.
  const isStraight = !(count <= maxWaves);
  const steps = isStraight ? 1 : count;
  const step = width / steps;
  const rise = isStraight ? 0 : 1.2 * step;
  return Array.from({ length: steps + 1 }, (_, index) => [index * step, low - (index % 2) * rise]);
}
