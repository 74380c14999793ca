import type { ReactNode } from "react";

/** A picture of the introduction, in a field of 360 x 360. */
export function Scene({ children }: { children: ReactNode }) {
  return (
    <svg viewBox="0 0 360 360" fill="none" aria-hidden="true">
      <circle cx="180" cy="182" r="136" fill="var(--white)" fillOpacity="0.7" />
      {children}
    </svg>
  );
}
