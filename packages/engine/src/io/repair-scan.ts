import { PdfName, PdfStream } from "../primitives/index.ts";
import { characterKind, whiteSpace } from "./characters.ts";
import { CrossReferenceEntries } from "./cross-reference-entries.ts";
import type { PdfParser } from "./pdf-parser.ts";

export interface FoundObjects {
  readonly entries: CrossReferenceEntries;
  /** The object streams, in the order of the file. */
  readonly objectStreams: number[];
}

/**
 * Finds the objects of a file without its cross-reference data, by their headers: "12 0 obj". Of several with the same
 * number the last is the newest. What stands inside a stream, such as an attached PDF file, is passed over.
 */
export function rebuildXrefTable(parser: PdfParser, origin: number): FoundObjects {
  const { data } = parser.lexer;
  const entries = new CrossReferenceEntries();
  const objectStreams = new Set<number>();
  // The first possible place of the "j" of "obj"; a byte outside the word rules out three places at once.
  let at = origin + 5;
  while (at < data.length) {
    const code = data[at];
    if (code !== 0x6a) {
      at += code === 0x62 ? 1 : code === 0x6f ? 2 : 3;
      continue;
    }
    const offset = data[at - 1] === 0x62 && data[at - 2] === 0x6f ? headerStart(data, at - 2) : -1;
    const found = offset < 0 ? undefined : parser.parseOffset(offset);
    at += 3;
    if (!found) continue;
    const { objectNumber, generation, value } = found;
    entries.setOffset(objectNumber, offset - origin, generation);
    objectStreams.delete(objectNumber);
    if (value instanceof PdfStream) {
      const type = value.get("Type");
      if (type instanceof PdfName && type.value === "ObjStm") objectStreams.add(objectNumber);
      at = Math.max(at, parser.lexer.position);
    }
  }
  return { entries, objectStreams: [...objectStreams] };
}

/** Where the numbers before an "obj" begin; -1 when there are none. */
export function headerStart(data: Uint8Array, keyword: number): number {
  let at = keyword;
  for (let numbers = 0; numbers < 2; numbers++) {
    while (at > 0 && characterKind[data[at - 1]] === whiteSpace) at--;
    const end = at;
    while (at > 0 && data[at - 1] >= 48 && data[at - 1] <= 57) at--;
    if (at === end) return -1;
  }
  return at;
}
