import type { TextRun, TextTable } from "./text-blocks.ts";
import { type FindFont, layOutLines } from "./text-lines.ts";

export interface Column {
  /** How far its texts begin from where the table does, in points. */
  readonly start: number;
  /** How wide they can be. */
  readonly room: number;
}

/** What is free around the text of a cell, in points. */
export const cellPadding = 5;

/** In narrower columns most words would fall apart. */
const narrowest = 30;

/**
 * Makes the columns of a table as wide as their texts, or else as wide as there is room for them. Gives
 * nothing where there are too many.
 */
export function findColumns(
  rows: TextTable["rows"],
  findFont: FindFont,
  room: number,
): readonly Column[] | undefined {
  const measure = (cell: readonly TextRun[]) =>
    layOutLines(cell, findFont).reduce((widest, { width }) => Math.max(widest, width), 0);
  const wanted: number[] = [];
  for (const row of rows) {
    for (const [column, cell] of row.entries()) {
      wanted[column] = Math.max(wanted[column] ?? 0, Math.ceil(measure(cell)));
    }
  }
  const widths = share(wanted, room - wanted.length * 2 * cellPadding);
  if (widths.some((width, column) => width < Math.min(wanted[column], narrowest))) return undefined;
  let next = cellPadding;
  return widths.map((width) => {
    const start = next;
    next += width + 2 * cellPadding;
    return { start, room: width };
  });
}

/** Gives each what it wants, as long as the others get as much. */
function share(wanted: readonly number[], room: number): readonly number[] {
  const widths = [...wanted];
  let left = room;
  const rising = [...wanted.keys()].sort((a, b) => wanted[a] - wanted[b]);
  for (const [index, column] of rising.entries()) {
    widths[column] = Math.min(wanted[column], left / (rising.length - index));
    left -= widths[column];
  }
  return widths;
}
