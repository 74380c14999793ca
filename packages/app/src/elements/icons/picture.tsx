import type { ReactNode } from "react";
import { scaled } from "./measures.ts";

interface PictureProps {
  /** In design pixels, which are the drawing's own units too. */
  width: number;
  height: number;
  children: ReactNode;
}

/** The frame of a drawing in several colours. It says nothing aloud. */
export function Picture({ width, height, children }: PictureProps) {
  return (
    <svg
      style={scaled(width, height)}
      viewBox={`0 0 ${width} ${height}`}
      fill="none"
      aria-hidden="true"
    >
      {children}
    </svg>
  );
}
