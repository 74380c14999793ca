import type { PdfDocument } from "../document/pdf-document.ts";
import { PdfArgumentError } from "../errors.ts";
import type { PdfRectangle } from "../geometry.ts";
import { assembleLines } from "./line-assembly.ts";
import { readPageGlyphs } from "./page-glyphs.ts";
import { findInPageText, type PageText, type TextSearchOption, toPageText } from "./page-text.ts";
import type { PlacedGlyph } from "./placed-glyph.ts";
import { keepWordsIn, type TextLine, toTextLine } from "./text-lines.ts";

/** One occurrence of a search term. */
export interface MatchedItem {
  readonly pageIndex: number;
  /** The first of `boundsCollection`. */
  readonly bounds: PdfRectangle;
  /** A rectangle in each line that the occurrence touches, counted like the `bounds` of annotations. */
  readonly boundsCollection: readonly PdfRectangle[];
}

/** Reads the text of a document's pages. Nothing in the document changes. */
export class PdfTextExtractor {
  readonly #document: PdfDocument;

  constructor(document: PdfDocument) {
    this.#document = document;
  }

  /** The lines of one page, or of all pages one after the other. */
  extractTextLines(pageIndex?: number): TextLine[] {
    return this.#indexes(pageIndex).flatMap((index) => this.#readLines(index).map(toTextLine));
  }

  /** The text of a page, with CR LF between its lines. */
  extractText(pageIndex: number): string {
    return this.#readLines(pageIndex)
      .map((glyphs) => glyphs.map(({ text }) => text).join(""))
      .join("\r\n");
  }

  /** What `findInPageText` searches: who keeps it searches a page any number of times without reading it again. */
  extractPageText(pageIndex: number): PageText {
    return toPageText(this.#readLines(pageIndex));
  }

  /** Where terms stand: page by page, in the order of the terms. `startPageIndex` names the only page to search. */
  findText(
    searchString: readonly string[],
    options: { startPageIndex?: number; searchOption?: TextSearchOption } = {},
  ): MatchedItem[] {
    const { startPageIndex, searchOption } = options;
    return this.#indexes(startPageIndex).flatMap((pageIndex) => {
      const page = this.extractPageText(pageIndex);
      return searchString
        .flatMap((term) => findInPageText(page, term, searchOption))
        .map((boundsCollection) => ({ pageIndex, bounds: boundsCollection[0], boundsCollection }));
    });
  }

  #indexes(pageIndex: number | undefined): number[] {
    if (pageIndex !== undefined) return [pageIndex];
    return Array.from({ length: this.#document.pages.count }, (_, index) => index);
  }

  #readLines(pageIndex: number): PlacedGlyph[][] {
    const { pages } = this.#document;
    if (!(Number.isInteger(pageIndex) && pageIndex >= 0 && pageIndex < pages.count)) {
      throw new PdfArgumentError("Index out of range", { name: "pageNumber", value: pageIndex });
    }
    const page = pages.at(pageIndex);
    const { displayedBox, fromNative } = page.helper;
    const lines = assembleLines(readPageGlyphs(page));
    return keepWordsIn(fromNative.transformBounds(displayedBox), lines);
  }
}
