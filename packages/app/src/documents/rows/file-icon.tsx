/*
 * Draws a document's icon as an SVG: a coloured sheet with a folded corner, and on it a label or a
 * padlock. The labels are turned into path data once, when the module loads, so building a row's
 * icon takes just a lookup by `type`.
 */
import styles from "../../elements/icons/icon.module.css";
import { scaled } from "../../elements/icons/measures.ts";
import type { TabBarType } from "../store/tab-bar-type.ts";

interface FileIconProps {
  type: TabBarType;
  isLocked?: boolean;
}

/** Letters of 5 x 8. Lists build many of these icons, and texts in them would take much longer. */
const letters: Record<string, string> = {
  C: "m5 1.5c-.5-1-1.3-1.5-2.2-1.5-1.7 0-2.8 1.6-2.8 4s1.1 4 2.8 4c.9 0 1.7-.5 2.2-1.5",
  D: "v8h1.6c2.2 0 3.4-1.5 3.4-4s-1.2-4-3.4-4z",
  F: "v8m0-8h4.6m-4.6 3.9h3.9",
  L: "v8h4.3",
  O: "m2.6 0c1.7 0 2.7 1.6 2.7 4s-1 4-2.7 4-2.7-1.6-2.7-4 1-4 2.7-4z",
  P: "v8m0-8h2.4a2.4 2.4 0 0 1 0 4.8h-2.4",
  S: "m4.6 1.4c-.3-.9-1.1-1.4-2.1-1.4-1.3 0-2.2.8-2.2 2 0 2.8 4.6 1.2 4.6 4 0 1.2-1 2-2.4 2-1.1 0-2-.5-2.3-1.5",
  T: "h5.2m-2.6 0v8",
  X: "l4.8 8m0-8-4.8 8",
};

/**
 * Each letter begins with an absolute move, and its relative strokes go on from there. "PDF" puts
 * its letters at x 7, 14.6 and 22.2, all from y 21.5 down to 29.5, which fits the sheet's width of
 * 34. A new label needs its letters in `letters` first: a missing one would write "undefined" into
 * the path, and the `Record` type doesn't point that out.
 */
function write(label: string): string {
  return Array.from(label, (letter, index) => `M${7 + index * 7.6} 21.5${letters[letter]}`).join(
    "",
  );
}

/**
 * `satisfies` has the compiler demand an entry for every `TabBarType`, so the lookup in `FileIcon`
 * finds one for each type.
 */
const looks = {
  all: { colour: "#808080", label: "" },
  pdf: { colour: "var(--brand)", label: write("PDF") },
  word: { colour: "var(--blue)", label: write("DOC") },
  excel: { colour: "var(--green)", label: write("XLS") },
  ppt: { colour: "var(--orange)", label: write("PPT") },
} satisfies Record<TabBarType, object>;

/** A sheet of paper in the colour of its kind, with a padlock where a password is needed. */
export function FileIcon({ type, isLocked = false }: FileIconProps) {
  const { colour, label } = looks[type];
  // The padlock takes the place of the letters, so a locked document shows its kind by colour
  // alone.
  return (
    <svg className={styles.icon} style={scaled(34, 40)} viewBox="0 0 34 40" aria-hidden="true">
      <path fill={colour} d="M5 0h16.6L34 12.4V35a5 5 0 0 1-5 5H5a5 5 0 0 1-5-5V5a5 5 0 0 1 5-5z" />
      <path fill="#fff" fillOpacity="0.45" d="M21.6 0 34 12.4h-8.4a4 4 0 0 1-4-4z" />
      {isLocked ? (
        <g stroke="#fff" strokeWidth="2.2" fill="none">
          <path d="M12.6 22.5v-3a4.4 4.4 0 0 1 8.8 0v3" />
          <rect x="10.4" y="22.5" width="13.2" height="9.5" rx="2" fill="#fff" stroke="none" />
        </g>
      ) : (
        <path
          d={label}
          fill="none"
          stroke="#fff"
          strokeWidth="1.7"
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      )}
    </svg>
  );
}
