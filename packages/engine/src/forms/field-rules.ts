// What a field's value may be, and what else a change of it changes. Nothing here needs the document, so that a page can
// decide at once what the document's worker will do too.

import type { PdfTextAlignment } from "../fonts/string-format.ts";
import { onceForEach } from "../once-for-each.ts";

/** An option of a combo or list box. */
export interface PdfFieldOption {
  readonly text: string;
  /** What the field's value calls it; the text itself where the file has no other name. */
  readonly value: string;
}

/** What a text field takes of a text; 0 is no limit. */
export function limitText(text: string, maxLength: number): string {
  if (maxLength <= 0 || text.length <= maxLength) return text;
  return Array.from(text).slice(0, maxLength).join("");
}

/** The characters that stand in a comb's cells, "" for an empty one. */
export function fillCells(text: string, count: number, alignment: PdfTextAlignment): string[] {
  const characters = Array.from(text).slice(0, count);
  const free = count - characters.length;
  const shift = { left: 0, justify: 0, center: Math.floor(free / 2), right: free }[alignment];
  return Array.from({ length: count }, (_, cell) => characters[cell - shift] ?? "");
}

/**
 * Which buttons of a field are on once one of them was switched. Buttons of the same value stand for the same answer:
 * those of a check box go together, those of a radio group only in unison. All others go off.
 */
export function switchButtons(
  values: readonly string[],
  index: number,
  isOn: boolean,
  inUnison = true,
): boolean[] {
  return values.map(
    (value, each) => isOn && (each === index || (inUnison && value === values[index])),
  );
}

/** The options that a field's values name: by their values, else by their texts. */
export function findOptions(
  options: readonly PdfFieldOption[],
  values: readonly string[],
): number[] {
  const places = findPlaces(options);
  const found = new Set([...new Set(values)].flatMap((value) => places.get(value) ?? []));
  return [...found].sort((a, b) => a - b);
}

/** Where the options stand that a value names. */
const findPlaces = onceForEach((options: readonly PdfFieldOption[]) => {
  const places = new Map<string, number[]>();
  const values = new Set(options.map(({ value }) => value));
  for (const [index, { value, text }] of options.entries()) {
    for (const name of values.has(text) ? [value] : [value, text]) {
      const present = places.get(name);
      if (present) present.push(index);
      else places.set(name, [index]);
    }
  }
  return places;
});
