import type { ReactNode } from "react";

interface SheetProps {
  fill: string;
  transform?: string;
  /** What stands on it, in a field of 100 x 132. */
  children?: ReactNode;
}

/** A sheet of paper with a corner folded over. */
export function Sheet({ fill, transform, children }: SheetProps) {
  return (
    <g transform={transform}>
      <path
        fill={fill}
        d="M12 0h58l30 30v90a12 12 0 0 1-12 12H12a12 12 0 0 1-12-12V12A12 12 0 0 1 12 0z"
      />
      <path fill="var(--white)" fillOpacity="0.5" d="m70 0 30 30H78a8 8 0 0 1-8-8z" />
      {children}
    </g>
  );
}
