import { PdfTextExtractor } from "@paperlon/engine";
import type { TaskContext } from "@paperlon/platform";
import { heldDocument } from "../document/held-document.ts";
import { packBoxes, startsOf } from "./packing.ts";

/** The glyphs of a page in the order in which they are read. */
export interface PageGlyphs {
  /** What each glyph stands for; empty where the file doesn't say it. */
  readonly texts: readonly string[];
  /** Left, top, width and height of each glyph, in points of the unturned page. */
  readonly bounds: Float32Array<ArrayBuffer>;
  /** The glyphs with which words begin. What parts two words counts as one. */
  readonly wordStarts: Uint32Array<ArrayBuffer>;
  /** The words with which lines begin. */
  readonly lineStarts: Uint32Array<ArrayBuffer>;
}

export function readGlyphs(pageNumber: number, { transfer }: TaskContext): PageGlyphs {
  const lines = new PdfTextExtractor(heldDocument()).extractTextLines(pageNumber - 1);
  const words = lines.flatMap(({ wordCollection }) => wordCollection);
  const glyphs = words.flatMap((word) => word.glyphs);
  const bounds = packBoxes(glyphs.map((glyph) => glyph.bounds));
  const wordStarts = startsOf(words.map((word) => word.glyphs.length));
  const lineStarts = startsOf(lines.map(({ wordCollection }) => wordCollection.length));
  transfer(bounds.buffer, wordStarts.buffer, lineStarts.buffer);
  return { texts: glyphs.map(({ text }) => text), bounds, wordStarts, lineStarts };
}
