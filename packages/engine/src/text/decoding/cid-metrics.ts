// ISO 32000-2, 9.7.4.3: glyph metrics in CIDFonts.

import { maxFontEntries } from "../../limits.ts";
import { onceForEach } from "../../once-for-each.ts";
import { PdfArray, type PdfDictionary, PdfNumber } from "../../primitives/index.ts";
import type { CidCodes } from "./cid-codes.ts";
import { CodeTable } from "./code-table.ts";
import type { FontCodes } from "./font-structure.ts";

type CidMetrics = Pick<FontCodes, "ascent" | "descent" | "width" | "advance" | "offset">;

export function readCidMetrics(
  cidFont: PdfDictionary,
  { isVertical, glyph }: CidCodes,
): CidMetrics {
  const widthList = cidFont.getArray("W");
  const widths = widthList && readWidths(widthList);
  const width = cidFont.getNumber("DW") ?? 1000;
  const widthOf = (code: Uint8Array) => widths?.get(glyph(code)) ?? width;
  if (isVertical) return readVerticalMetrics(cidFont, glyph, widthOf);
  return { ascent: 0.75, descent: -0.25, width: widthOf };
}

/** Where the origin of vertical writing lies in a letter, usually: at its top. */
const usualTop = 880;

/** How letters stand one below another. Some programs write heights that no letter has, and never rely on them. */
function readVerticalMetrics(
  cidFont: PdfDictionary,
  glyph: (code: Uint8Array) => number,
  widthOf: (code: Uint8Array) => number,
): CidMetrics {
  const [top, height] = cidFont.getArray("DW2")?.toNumbers(2) ?? [usualTop, -1000];
  const heightList = cidFont.getArray("W2");
  const heights = heightList && readHeights(heightList);
  const heightOf = (code: Uint8Array) => -(heights?.get(glyph(code))?.[0] ?? height);
  return {
    ascent: 0.5,
    descent: -0.5,
    width: (code) => Math.min(heightOf(code), -height),
    advance: heightOf,
    offset(code) {
      const [, x, y] = heights?.get(glyph(code)) ?? [height, widthOf(code) / 2, top];
      return { along: y - usualTop, across: widthOf(code) / 2 - x };
    },
  };
}

const readWidths = onceForEach((widths: PdfArray) => {
  const table = new CodeTable<number>((width) => width);
  readMetrics(widths, 1, (first, last, metrics) => table.set(first, last, metrics[0]));
  return table;
});

/** For vertical writing: how far a glyph moves the text on, and where in the glyph that begins. */
const readHeights = onceForEach((heights: PdfArray) => {
  const table = new CodeTable<readonly number[]>((metrics) => metrics);
  readMetrics(heights, 3, (first, last, metrics) => table.set(first, last, metrics));
  return table;
});

/** A first glyph with the numbers of each from there on, or a first and a last glyph with the same for all between. */
function readMetrics(
  list: PdfArray,
  size: number,
  set: (first: number, last: number, metrics: readonly number[]) => void,
): void {
  const numbersAt = (array: PdfArray, at: number) => {
    const numbers: number[] = [];
    for (let index = at; index < at + size; index++) {
      const number = array.resolve(index);
      if (!(number instanceof PdfNumber)) return undefined;
      numbers.push(number.value);
    }
    return numbers;
  };
  let count = 0;
  for (let at = 0; at < list.count && count < maxFontEntries; count++) {
    const first = list.resolve(at++);
    if (!(first instanceof PdfNumber)) continue;
    const next = list.resolve(at++);
    if (next instanceof PdfArray) {
      count += next.count;
      for (let index = 0; index < Math.min(next.count, maxFontEntries); index += size) {
        const metrics = numbersAt(next, index);
        const glyph = first.value + index / size;
        if (metrics) set(glyph, glyph, metrics);
      }
    } else {
      const metrics = numbersAt(list, at);
      at += size;
      if (next instanceof PdfNumber && metrics) set(first.value, next.value, metrics);
    }
  }
}
