import { PdfName, PdfStream } from "../primitives/index.ts";
import { characterKind, whiteSpace } from "./characters.ts";
import { CrossReferenceEntries } from "./cross-reference-entries.ts";
import type { IndirectObject, PdfParser } from "./pdf-parser.ts";

interface FoundObjects {
  readonly entries: CrossReferenceEntries;
  /** The object streams, in the order of the file. */
  readonly objectStreams: number[];
}

/** Finds the objects of a file without its cross-reference data. */
export class RepairScan {
  isRunning = false;
  readonly #parser: PdfParser;
  readonly #origin: number;
  #found: FoundObjects | undefined;

  constructor(parser: PdfParser, origin: number) {
    this.#parser = parser;
    this.#origin = origin;
  }

  /** Runs at the first call. What is asked for meanwhile, such as the length of a stream, counts as not found. */
  findObjects(): FoundObjects {
    if (!this.#found) {
      this.#found = { entries: new CrossReferenceEntries(), objectStreams: [] };
      this.isRunning = true;
      this.#found = this.#run();
      this.isRunning = false;
    }
    return this.#found;
  }

  /** Of several objects with the same number the last is the newest. */
  #run(): FoundObjects {
    const origin = this.#origin;
    const entries = new CrossReferenceEntries();
    const objectStreams = new Set<number>();
    for (const { offset, objectNumber, generation, value } of scanObjects(this.#parser, origin)) {
      entries.setOffset(objectNumber, offset - origin, generation);
      objectStreams.delete(objectNumber);
      if (value instanceof PdfStream && hasType(value, "ObjStm")) objectStreams.add(objectNumber);
    }
    return { entries, objectStreams: [...objectStreams] };
  }
}

/** By the stream itself: a reference can't be followed yet. */
export function hasType(stream: PdfStream, name: string): boolean {
  const type = stream.get("Type");
  return type instanceof PdfName && type.value === name;
}

/**
 * The objects of a file in its order, found by their headers: "12 0 obj". What stands inside a stream, such as an attached
 * PDF file, is passed over.
 */
export function* scanObjects(
  parser: PdfParser,
  start: number,
): Generator<IndirectObject & { offset: number }> {
  const { data } = parser.lexer;
  // The first possible place of the "j" of "obj"; a byte outside the word rules out three places at once.
  let at = start + 5;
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
    if (found.value instanceof PdfStream) at = Math.max(at, parser.lexer.position);
    yield { ...found, offset };
  }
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
