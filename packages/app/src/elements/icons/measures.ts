import type { CSSProperties } from "react";

/** The size of a drawing that grows with the texts, from its width and height in design pixels. */
export function scaled(width: number, height: number): CSSProperties {
  return { width: `calc(${width} * var(--sp))`, height: `calc(${height} * var(--sp))` };
}
