import type { CSSProperties } from "react";
import type { WidgetFacts } from "./field-facts.ts";

/** Shows where something can be filled in, and lets through what the page itself has there. */
const highlight = "rgb(0 53 255 / 13.33%)";

/** Places a field's element on its page, and makes it look as its document says, apart from its background. */
export function styleField(widget: WidgetFacts, size = ownSize(widget)): CSSProperties {
  const { x, y, width, height, look } = widget;
  const { borderColor = "transparent", borderWidth, borderStyle } = look;
  return {
    left: x + (width - size.width) / 2,
    top: y + (height - size.height) / 2,
    ...size,
    transform: look.rotation === 0 ? undefined : `rotate(${-look.rotation}deg)`,
    backgroundColor: look.backColor ? "transparent" : highlight,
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
