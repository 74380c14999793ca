import {
  maxFormDepth,
  maxPageContentBytes,
  maxPageFonts,
  maxPageGlyphs,
  maxPageMapBytes,
  maxPageOperators,
} from "../limits.ts";
import { PdfDictionary, type PdfStream } from "../primitives/index.ts";
import { FontStructure } from "./decoding/font-structure.ts";
import type { PlacedGlyph } from "./placed-glyph.ts";

/** What the shortest content counts as: to begin with it takes time too. */
const minContentBytes = 4096;

/** A character for each glyph, in two bytes: any number of sequences may have the same long text. */
const maxActualTextBytes = 2 * maxPageGlyphs;

/** A font that the resources lack is drawn like Helvetica. */
const unknownFont = new PdfDictionary();
unknownFont.setName("Encoding", "WinAnsiEncoding");

/** What was read of a page so far, its forms included, and whether there may be more. */
export class PageReading {
  readonly glyphs: PlacedGlyph[] = [];
  /** Those that are being read, each drawn by the one before. */
  readonly openForms = new Set<PdfStream>();
  /** Also those that have no glyphs. */
  shownStrings = 0;
  readonly #knownFonts = new Set<PdfDictionary>();
  #fontMapBytes = 0;
  #contentBytes = 0;
  #operators = 0;
  #actualTextBytes = 0;

  /** Whether the page has more than is read of it. */
  get isFull(): boolean {
    return (
      this.glyphs.length >= maxPageGlyphs ||
      this.#operators >= maxPageOperators ||
      this.#contentBytes >= maxPageContentBytes
    );
  }

  admitsForm(form: PdfStream): boolean {
    return !this.isFull && !this.openForms.has(form) && this.openForms.size < maxFormDepth;
  }

  countContent(data: Uint8Array): void {
    this.#contentBytes += Math.max(data.length, minContentBytes);
  }

  admitOperator(): boolean {
    return this.glyphs.length < maxPageGlyphs && ++this.#operators <= maxPageOperators;
  }

  admitActualText(data: Uint8Array): boolean {
    this.#actualTextBytes += data.length;
    return this.#actualTextBytes <= maxActualTextBytes;
  }

  /** Those beyond the limits count as unknown. */
  readFont(dictionary = unknownFont): FontStructure {
    if (!this.#knownFonts.has(dictionary)) {
      const isFull = this.#knownFonts.size >= maxPageFonts || this.#fontMapBytes > maxPageMapBytes;
      if (isFull) return FontStructure.of(unknownFont);
      this.#knownFonts.add(dictionary);
      this.#fontMapBytes += FontStructure.of(dictionary).mapSize;
    }
    return FontStructure.of(dictionary);
  }
}
