// Lays out the texts of fields as the engine draws them in a saved file (`lettering/text-box.ts`).

import { fitFontSize } from "@paperlon/engine";
import type { CSSProperties } from "react";
import type { FieldLook, WidgetFacts } from "./field-facts.ts";
import { ownSize } from "./field-style.ts";

/** How far text stays away from the border, as in a saved file. */
export function textPadding(look: FieldLook): { readonly line: number; readonly side: number } {
  const { borderWidth, borderStyle } = look;
  const edge = borderStyle === "beveled" || borderStyle === "inset" ? borderWidth : 0;
  return { line: edge, side: 2 * edge + borderWidth };
}

const fontOf = ({ isItalic, isBold, fontFamily }: FieldLook, size: number) =>
  `${isItalic ? "italic " : ""}${isBold ? "bold " : ""}${size}px ${fontFamily}`;

let measure: OffscreenCanvasRenderingContext2D | undefined;

const measuredSize = 100;

/** The size of a line of text, or of that in each of the cells, which the field may leave to its viewers. */
export function lineFontSize(widget: WidgetFacts, text: string, cellCount = 1): number {
  const { look } = widget;
  if (look.fontSize > 0) return look.fontSize;
  measure ??= new OffscreenCanvas(1, 1).getContext("2d")!;
  measure.font = fontOf(look, measuredSize);
  const size = ownSize(widget);
  const { line, side } = textPadding(look);
  return fitFontSize(
    {
      width: measure.measureText(text).width / measuredSize,
      height: look.ascent + look.descent,
    },
    {
      width: size.width / cellCount - 2 * (look.borderWidth + side),
      height: size.height - 2 * (look.borderWidth + line),
    },
  );
}

/** Puts the letters of one line, which browsers place in the middle of the field, where a saved file has them. */
export function placeLine(widget: WidgetFacts, fontSize: number, isCombo = false): CSSProperties {
  const { look } = widget;
  const size = ownSize(widget);
  const { line, side } = textPadding(look);
  const border = look.borderStyle === "underline" ? 0 : look.borderWidth;
  // Accents are cut off at the top of the line, and Chromium ignores its height if the field is higher.
  const room = isCombo
    ? size.height - 2 * (border + line)
    : // Browsers make no line of an input lower than a normal one.
      Math.max(size.height + 1, measureLine(look, fontSize, "normal").height);
  const { baseline, height } = measureLine(look, fontSize, room / fontSize);
  const fall = (look.ascent - look.descent) * fontSize - (2 * baseline - height);
  return {
    height: size.height,
    fontSize,
    // A combo box cuts them off at its padding, too, but has a line begin there that is too high for it.
    lineHeight: `${isCombo ? Math.ceil(room + fall) : room}px`,
    paddingTop: line + (isCombo ? 0 : Math.max(0, fall)),
    paddingBottom: line + Math.max(0, -fall),
    paddingLeft: side,
    paddingRight: side,
  };
}

/** The height of lines that follow each other, and how much lower than by themselves they have to begin for that. */
export function placeLines(look: FieldLook, fontSize: number) {
  const lineHeight = look.ascent + look.descent;
  const { baseline } = measureLine(look, fontSize, lineHeight);
  return { lineHeight, fall: look.ascent * fontSize - baseline };
}

interface LineMeasures {
  readonly height: number;
  /** How far it lies below the top. */
  readonly baseline: number;
}

const knownLines = new Map<string, LineMeasures>();

/** Has the browser lay out a line: it rounds in ways of its own. */
function measureLine(look: FieldLook, fontSize: number, lineHeight: number | "normal") {
  const font = `${fontOf(look, fontSize)}; line-height: ${lineHeight}`;
  const known = knownLines.get(font);
  if (known) return known;
  const line = document.createElement("div");
  line.style.cssText = `position: absolute; visibility: hidden; font: ${font}`;
  const marker = document.createElement("span");
  marker.style.display = "inline-block";
  line.append("x", marker);
  document.body.append(line);
  const { top, height } = line.getBoundingClientRect();
  const measures = { height, baseline: marker.getBoundingClientRect().bottom - top };
  line.remove();
  knownLines.set(font, measures);
  return measures;
}

/** How wide each of a field's cells is. They begin at its edge, below the border. */
export function cellWidth(widget: WidgetFacts, count: number): number {
  return ownSize(widget).width / count;
}
