import {
  findInPageText,
  type PageText,
  type PdfPageRotateAngle,
  PdfTextExtractor,
} from "@paperlon/engine";
import type { TaskContext } from "@paperlon/platform";
import { heldDocument } from "../document/held-document.ts";
import { packBoxes, startsOf } from "./packing.ts";

/** Where a text stands on a page, in few bytes: a single letter may stand in a million places. */
export interface PageMatches {
  /** Left, top, width and height of each rectangle, in points of the unturned page. */
  readonly bounds: Float32Array<ArrayBuffer>;
  /** The first rectangle of each match; one that goes on in the next line has several. */
  readonly starts: Uint32Array<ArrayBuffer>;
  readonly rotation: PdfPageRotateAngle;
}

/** Characters that a worker keeps, at about 20 bytes each; other pages are read again for each search. */
const maxKeptCharacters = 4_000_000;

let texts = { document: undefined as unknown, pages: new Map<number, PageText>(), length: 0 };

export function findText(
  { text, pageNumber }: { readonly text: string; readonly pageNumber: number },
  { transfer }: TaskContext,
): PageMatches {
  const found = findInPageText(getPageText(pageNumber), text);
  const bounds = packBoxes(found.flat());
  const starts = startsOf(found.map((rectangles) => rectangles.length));
  transfer(bounds.buffer, starts.buffer);
  return { bounds, starts, rotation: heldDocument().pages.at(pageNumber - 1).rotation };
}

function getPageText(pageNumber: number): PageText {
  const document = heldDocument();
  if (texts.document !== document) texts = { document, pages: new Map(), length: 0 };
  const known = texts.pages.get(pageNumber);
  if (known) return known;
  const pageText = new PdfTextExtractor(document).extractPageText(pageNumber - 1);
  texts.length += pageText.text.length;
  if (texts.length <= maxKeptCharacters) texts.pages.set(pageNumber, pageText);
  return pageText;
}
