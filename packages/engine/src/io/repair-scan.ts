import { latin1Text } from "../bytes.ts";
import { isZlib } from "../compression/inflate.ts";
import { type IPdfPrimitive, PdfDictionary, PdfName, PdfStream } from "../primitives/index.ts";
import { characterKind, whiteSpace } from "./characters.ts";
import { CrossReferenceEntries } from "./cross-reference-entries.ts";
import type { IndirectObject, PdfParser } from "./pdf-parser.ts";

export interface FoundObjects {
  readonly entries: CrossReferenceEntries;
  /** The object streams, in the order of the file. */
  readonly objectStreams: number[];
}

/** Finds the objects of a file without its cross-reference data. Of several with the same number the last is the newest. */
export function rebuildXrefTable(parser: PdfParser, origin: number): FoundObjects {
  const entries = new CrossReferenceEntries();
  const objectStreams = new Set<number>();
  for (const { offset, objectNumber, generation, value } of scanObjects(parser, origin)) {
    entries.setOffset(objectNumber, offset - origin, generation);
    objectStreams.delete(objectNumber);
    if (value instanceof PdfStream && hasType(value, "ObjStm")) objectStreams.add(objectNumber);
  }
  return { entries, objectStreams: [...objectStreams] };
}

/** Whether objects are encrypted, where the trailer that would tell is damaged or gone. */
export function areObjectsEncrypted(parser: PdfParser): boolean {
  let hasDictionary = false;
  let scrambled = 0;
  for (const { value } of scanObjects(parser, 0)) {
    if (value instanceof PdfStream) {
      const mayBePlain = hasType(value, "XRef") || hasType(value, "Metadata");
      if (!mayBePlain) scrambled += rateScrambling(value);
    } else if (isEncryption(value)) {
      if (leavesStreams(value)) return true;
      hasDictionary = true;
    }
  }
  // The dictionary may have stood in the trailer itself. Some programs leave it in a file that they have decrypted.
  return hasDictionary ? scrambled >= 0 : scrambled > 0;
}

function isEncryption(value: IPdfPrimitive): value is PdfDictionary {
  if (!(value instanceof PdfDictionary && value.containsKey("Filter"))) return false;
  // Signatures name a filter, too, but no passwords, receivers or ciphers.
  return ["U", "Recipients", "CF"].some((key) => value.containsKey(key));
}

/** Whether an encryption leaves streams in clear, such as one of attachments alone. */
function leavesStreams(encryption: PdfDictionary): boolean {
  const cipher = encryption.get("StmF");
  const isNamed = cipher instanceof PdfName && cipher.value !== "Identity";
  return encryption.containsKey("CF") && !isNamed;
}

/** So many letters, spaces and line ends in a row are no chance. */
const readableText = /^[\t-\r -~]{16}/;

/** 1 for packed data that are encrypted, -1 for what can be read, and 0 for what doesn't tell or became text on its way. */
function rateScrambling({ dataStream: data, filters }: PdfStream): number {
  const isPacked = filters[0]?.name === "FlateDecode";
  if (!isPacked) return readableText.test(latin1Text(data, 0, 16)) ? -1 : 0;
  // Such a way adds line ends, too.
  const start = data.findIndex((byte) => byte !== 10 && byte !== 13);
  if (isZlib(data.subarray(start))) return -1;
  return data.subarray(0, 32).some((byte) => byte > 127) ? 1 : 0;
}

function hasType(stream: PdfStream, name: string): boolean {
  const type = stream.get("Type");
  return type instanceof PdfName && type.value === name;
}

/**
 * The objects of a file in its order, found by their headers: "12 0 obj". What stands inside a stream, such as an attached
 * PDF file, is passed over.
 */
function* scanObjects(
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
