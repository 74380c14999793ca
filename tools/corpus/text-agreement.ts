import { type PdfDocument, PdfTextExtractor } from "@paperlon/engine";
import { RenderedFile } from "../testing/renderer.ts";

/** How far our text of a page agrees with that of an independent program, from 0 to 1. */
export interface PageAgreement {
  page: number;
  agreement: number;
}

const comparedPages = 2;
/** On less, a single character decides too much. */
const minCharacters = 20;

/** Reads the text of a file's first pages, and compares it where the other program finds enough. */
export function compareText(document: PdfDocument, file: Uint8Array): PageAgreement[] {
  const extractor = new PdfTextExtractor(document);
  const texts = Array.from({ length: Math.min(comparedPages, document.pages.count) }, (_, page) =>
    comparable(extractor.extractText(page)),
  );
  return readRenderedTexts(file).flatMap((theirs, page) => {
    if (theirs.length < minCharacters || texts[page] === undefined) return [];
    return [{ page: page + 1, agreement: measureAgreement(texts[page], theirs) }];
  });
}

/** Nothing of a file or page that only we can read. */
function readRenderedTexts(file: Uint8Array): string[] {
  let rendered: RenderedFile;
  try {
    rendered = new RenderedFile(file);
  } catch {
    return [];
  }
  const texts = Array.from({ length: Math.min(comparedPages, rendered.pageCount) }, (_, page) => {
    try {
      return comparable(rendered.text(page));
    } catch {
      return "";
    }
  });
  rendered.close();
  return texts;
}

/** In one spelling of each character, without white space and what no one sees. */
function comparable(text: string): string {
  return text.normalize("NFKC").replace(/[\s\p{C}]+/gu, "");
}

/** The share of pairs of neighbouring characters that both texts have. */
function measureAgreement(ours: string, theirs: string): number {
  const pairs = countPairs(ours);
  let common = 0;
  for (const [pair, count] of countPairs(theirs)) common += Math.min(count, pairs.get(pair) ?? 0);
  return (2 * common) / Math.max(1, ours.length + theirs.length - 2);
}

function countPairs(text: string): Map<string, number> {
  const counts = new Map<string, number>();
  for (let at = 0; at + 1 < text.length; at++) {
    const pair = text.slice(at, at + 2);
    counts.set(pair, (counts.get(pair) ?? 0) + 1);
  }
  return counts;
}
