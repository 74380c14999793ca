/*
 * Draws two small pictures for trouble with files, both on the same sheet of paper: one adds a
 * magnifying glass, the other a cross on a filled disc. The sheet puts its children last, since
 * later shapes are painted over earlier ones, and they share its coordinates, so each badge has to
 * be placed to suit the sheet's lower right.
 */
import type { ReactNode } from "react";
import { Picture } from "../../elements/icons/picture.tsx";

export function HiddenFilePicture() {
  return (
    <Paper>
      <circle cx="25" cy="25" r="6" fill="#fff" stroke="var(--brand)" strokeWidth="2.5" />
      <path stroke="var(--brand)" strokeWidth="3" strokeLinecap="round" d="m30 30 3.5 3.5" />
    </Paper>
  );
}

export function UnreadableFilePicture() {
  return (
    <Paper>
      <circle cx="26" cy="27" r="8" fill="var(--brand)" stroke="#fff" strokeWidth="2" />
      <path stroke="#fff" strokeWidth="2" strokeLinecap="round" d="m23.5 24.5 5 5m0-5-5 5" />
    </Paper>
  );
}

/** A sheet of paper with something on its corner. */
function Paper({ children }: { children: ReactNode }) {
  return (
    <Picture width={36} height={36}>
      <path
        fill="var(--brand-light)"
        d="M8.5 2h12L29 10.5V29a4 4 0 0 1-4 4H8.5a4 4 0 0 1-4-4V6a4 4 0 0 1 4-4z"
      />
      <path fill="var(--brand-soft)" d="M20.5 2 29 10.5h-6a2.5 2.5 0 0 1-2.5-2.5z" />
      <path
        stroke="var(--brand-soft)"
        strokeWidth="2.2"
        strokeLinecap="round"
        d="M10 12.5h6m-6 5.5h8m-8 5.5h4"
      />
      {children}
    </Picture>
  );
}
