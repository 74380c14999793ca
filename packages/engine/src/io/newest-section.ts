// ISO 32000-2, 7.5.5: file trailer.

import type { IPdfObjectTable } from "../primitives/index.ts";
import { CrossReferenceEntries } from "./cross-reference-entries.ts";
import { type CrossReferenceSection, trySection } from "./cross-reference-section.ts";
import { isFileEncrypted, namesEncryption } from "./encryption-signs.ts";
import type { PdfParser } from "./pdf-parser.ts";
import { PdfReader } from "./pdf-reader.ts";
import { headerStart } from "./repair-scan.ts";

const endMark = "%%EOF";

/** How far behind the stated offset the newest table may begin. */
const nearby = 64;

/** Where a file says that it is made for the web. */
const webMarkRange = 1024;

export interface NewestSection {
  readonly position: number;
  readonly section: CrossReferenceSection;
  readonly entries: CrossReferenceEntries;
  /** Whether it stands elsewhere than the file says. */
  readonly isGuess: boolean;
  /** Where the part of the file ends that it was looked for in. */
  readonly end: number;
}

/**
 * An update that was cut short stands behind the last end mark. If it can't be read, the file is as it was before; also
 * if the file is encrypted and the update breaks off before it tells of that. `origins` are what the file's offsets may
 * count from, the likeliest first.
 */
export function readNewestSection(
  parser: PdfParser,
  origins: readonly number[],
  table: IPdfObjectTable,
): NewestSection | undefined {
  const { data } = parser.lexer;
  const mark = new PdfReader(data, data.length).searchBack(endMark);
  const end = mark < 0 ? data.length : mark + endMark.length;
  const update = findSectionIn(parser, origins, end, data.length);
  if (update?.section.isClosed && namesEncryption(update)) return update;
  const before = findSectionIn(parser, origins, 0, end);
  if (!update && !before) return undefined;
  if (!isFileEncrypted(data, origins[0], table, before)) return update ?? before;
  return before && namesEncryption(before) ? before : undefined;
}

function findSectionIn(
  parser: PdfParser,
  origins: readonly number[],
  start: number,
  end: number,
): NewestSection | undefined {
  for (const { position, isGuess } of likelyPositions(parser, origins, start, end)) {
    const entries = new CrossReferenceEntries();
    const section = trySection(parser, position, entries, origins);
    if (!section) continue;
    // The last table of a file made for the web is no update, but lists what the first one leaves out.
    if (start > 0 && isGuess && !section.trailer.containsKey("Root")) continue;
    return { position, section, entries, isGuess, end };
  }
  return undefined;
}

/** Where the last "startxref" in a part of the file leads; then the places that it most likely means. */
function* likelyPositions(
  { lexer }: PdfParser,
  origins: readonly number[],
  start: number,
  end: number,
): Generator<{ position: number; isGuess: boolean }> {
  const { data } = lexer;
  const part = data.subarray(start, end);
  const reader = new PdfReader(part, part.length);
  const keyword = reader.searchBack("startxref");
  if (keyword >= 0) {
    lexer.position = start + keyword + "startxref".length;
    if (lexer.getNextToken() === "number") {
      const offset = lexer.number;
      for (const origin of origins) {
        const position = origin + offset;
        // The first end of a file made for the web may lead anywhere.
        yield { position, isGuess: position >= end };
      }
      const near = data.subarray(offset, offset + nearby);
      const next = new PdfReader(near).searchForward("xref");
      if (next >= 0) yield { position: offset + next, isGuess: true };
    }
  }
  const before = reader.position;
  const lastTable = reader.searchBack("xref");
  if (lastTable >= 0) yield { position: start + lastTable, isGuess: true };
  reader.position = before;
  if (reader.searchBack("/XRef") >= 0 && reader.searchBack("obj") >= 0) {
    yield { position: headerStart(data, start + reader.position), isGuess: true };
  }
  // A file made for the web has its newest section at its beginning.
  const head = new PdfReader(part.subarray(0, webMarkRange));
  if (head.searchForward("/Linearized") < 0) return;
  reader.position = 0;
  if (reader.searchForward("/XRef") >= 0 && reader.searchBack("obj") >= 0) {
    yield { position: headerStart(data, start + reader.position), isGuess: true };
  }
}

/** An object that stands where its entry says tells what the entries count from. No offset is below 0. */
export function findOrigin(
  parser: PdfParser,
  origins: readonly number[],
  { position, entries }: NewestSection,
): number {
  if (origins.length === 1 || position < origins[0]) return 0;
  for (const objectNumber of entries.objectNumbers()) {
    const offset = entries.offset(objectNumber);
    for (const origin of offset < 0 ? [] : origins) {
      const header = parser.readHeader(origin + offset);
      if (header?.objectNumber === objectNumber) return origin;
    }
  }
  return origins[0];
}
