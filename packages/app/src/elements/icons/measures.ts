import type { CSSProperties } from "react";

/** The size of a picture, from its width and height in design pixels. */
export function scaled(width: number, height: number): CSSProperties {
  return { width: `calc(${width} * var(--picture))`, height: `calc(${height} * var(--picture))` };
}
