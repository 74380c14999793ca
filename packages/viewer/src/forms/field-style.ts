import { fitFontSize } from "@paperlon/engine";
import type { CSSProperties } from "react";
import type { FieldLook, WidgetFacts } from "./field-facts.ts";

/** Shows where something can be filled in, and lets through what the page itself has there. */
const highlight = "rgb(0 53 255 / 13.33%)";

/** Places a field's element on its page, and makes it look as its document says. */
export function styleField(widget: WidgetFacts): CSSProperties {
  const { x, y, width, height, look } = widget;
  const size = ownSize(widget);
  const { borderColor = "transparent", borderWidth, borderStyle } = look;
  return {
    left: x + (width - size.width) / 2,
    top: y + (height - size.height) / 2,
    ...size,
    transform: look.rotation === 0 ? undefined : `rotate(${-look.rotation}deg)`,
    backgroundColor: look.backColor ?? highlight,
    color: look.color,
    fontFamily: look.fontFamily,
    fontWeight: look.isBold ? "bold" : undefined,
    fontStyle: look.isItalic ? "italic" : undefined,
    fontSize: look.fontSize,
    textAlign: look.textAlign,
    borderColor,
    borderStyle: borderStyle === "dashed" ? "dashed" : "solid",
    borderWidth: borderStyle === "underline" ? `0 0 ${borderWidth}px` : borderWidth,
  };
}

/** The size of a field that may be turned, as it stands upright. */
export function ownSize({ width, height, look }: WidgetFacts) {
  return look.rotation % 180 === 0 ? { width, height } : { width: height, height: width };
}

/** How far text stays away from the border, as in a saved file. */
export function textPadding(look: FieldLook): { readonly line: number; readonly side: number } {
  const { borderWidth, borderStyle } = look;
  const edge = borderStyle === "beveled" || borderStyle === "inset" ? borderWidth : 0;
  return { line: edge, side: 2 * edge + borderWidth };
}

let measure: OffscreenCanvasRenderingContext2D | undefined;

const measuredSize = 100;

/** The size of a line of text, or of that in each of the cells, which the field may leave to its viewers. */
export function lineFontSize(widget: WidgetFacts, text: string, cellCount = 1): number {
  const { look } = widget;
  if (look.fontSize > 0) return look.fontSize;
  measure ??= new OffscreenCanvas(1, 1).getContext("2d")!;
  const { isItalic, isBold, fontFamily } = look;
  measure.font = `${isItalic ? "italic " : ""}${isBold ? "bold " : ""}${measuredSize}px ${fontFamily}`;
  const { width, fontBoundingBoxAscent, fontBoundingBoxDescent } = measure.measureText(text);
  const size = ownSize(widget);
  const { line, side } = textPadding(look);
  return fitFontSize(
    {
      width: width / measuredSize,
      height: (fontBoundingBoxAscent + fontBoundingBoxDescent) / measuredSize,
    },
    {
      width: size.width / cellCount - 2 * (look.borderWidth + side),
      height: size.height - 2 * (look.borderWidth + line),
    },
  );
}

/** How wide each of a field's cells is. They begin at its edge, below the border. */
export function cellWidth(widget: WidgetFacts, count: number): number {
  return ownSize(widget).width / count;
}
