import { PdfRectangle, PdfSize } from "../../geometry.ts";

export type PdfPopupIcon =
  "note" | "comment" | "help" | "insert" | "key" | "newParagraph" | "paragraph";

/**
 * An icon in a small space of its own, y growing down; it is stretched to the note's rectangle. The paths are in the
 * form that SVG, a canvas and `PdfPath.fromData` take.
 */
export interface NoteIcon {
  /** What the note's rectangle shows of that space: everything, lines included. */
  readonly box: PdfRectangle;
  /** Filled in the note's colour, then drawn along in black. */
  readonly outline: string;
  /** Drawn in black. */
  readonly marks: string;
  /** The size of a new note, in points. */
  readonly size: PdfSize;
}

export const noteLineWidth = 1.5;

export const noteIcons: Readonly<Record<PdfPopupIcon, NoteIcon>> = {
  comment: icon(
    [25, 24],
    "M0 3C0 0.9 0.9 0 3 0L23 0C24.1 0 25 0.9 25 3L25 24L20.79 19.75C20.41 19.37 19.9 19.16 19.37 19.16L3 19.16C0.9 19.16 0 18.26 0 17.16Z",
    "M5 7L21 7M5 12L21 12",
    [24, 24],
  ),
  key: icon(
    [13, 22.5],
    "M4 12.2C1.6 11.2 0 9.1 0 6.5C0 2.9 2.9 0 6.5 0C10.1 0 13 2.9 13 6.5C13 9.1 11.8 11.2 10 12.2L10 15L8.5 16.5L9.5 18.5L8.5 19.5L9 21L7 22.5L4 21Z",
    "",
    [13, 18],
  ),
  note: icon([23, 23], "M0 23L0 0L23 0L23 13L13 23Z", "M13 23L13 13L23 13", [18, 20]),
  help: icon(
    [23, 23],
    "M23 11.5C23 17.85 17.85 23 11.5 23C5.15 23 0 17.85 0 11.5C0 5.15 5.15 0 11.5 0C17.85 0 23 5.15 23 11.5Z",
    "M8.5 10C8.5 7.5 9.8 6 12 6C14.2 6 15.5 7.5 15.5 9.5C15.5 12 12 12 12 14L12 15M12 17L12 19",
    [20, 20],
  ),
  newParagraph: icon(
    [22, 24],
    "M22 14L0 14L12 0Z",
    "M5 24L5 17L10 24L10 17M15 24L15 18L17.5 18C19.5 18 19.5 21 17.5 21L15 21",
    [13, 20],
  ),
  paragraph: icon(
    [24, 24],
    "M11 14L7.5 14C3.4 14 0 11.1 0 7C0 2.9 3.4 0 7.5 0L11 0Z",
    "M11 0L11 24M17 0L17 24M24 0L11 0",
    [20, 20],
  ),
  insert: icon([40, 40], "M0 40L20 0L40 40Z", "", [17, 20]),
};

function icon(
  [width, height]: [number, number],
  outline: string,
  marks: string,
  size: [number, number],
): NoteIcon {
  const edge = noteLineWidth / 2;
  const box = new PdfRectangle(-edge, -edge, width + noteLineWidth, height + noteLineWidth);
  return { box, outline, marks, size: new PdfSize(...size) };
}
