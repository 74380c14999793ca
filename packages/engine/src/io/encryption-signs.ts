import { latin1Text } from "../bytes.ts";
import { isZlib } from "../compression/inflate.ts";
import {
  type IPdfObjectTable,
  type IPdfPrimitive,
  PdfDictionary,
  PdfName,
  PdfReferenceHolder,
  PdfStream,
} from "../primitives/index.ts";
import type { NewestSection } from "./newest-section.ts";
import { PdfParser } from "./pdf-parser.ts";
import { PdfReader } from "./pdf-reader.ts";
import { hasType, scanObjects } from "./repair-scan.ts";

/** Where an object that is a number ends at the latest. */
const numberRange = 64;

/** So many letters, spaces and line ends in a row are no chance. */
const readableText = /^[\t-\r -~]{16}/;

/** An entry that was cut short is no reference, but may look like a dictionary. */
export function namesEncryption({ section: { trailer, isClosed } }: NewestSection): boolean {
  const value = trailer.get("Encrypt");
  return value instanceof PdfReferenceHolder || (isClosed && value instanceof PdfDictionary);
}

/** A sound file tells itself. Where its trailer is damaged or gone, only the objects know. */
export function isFileEncrypted(
  data: Uint8Array,
  origin: number,
  table: IPdfObjectTable,
  newest: NewestSection | undefined,
): boolean {
  const isNamed = newest !== undefined && namesEncryption(newest);
  const isSound =
    newest?.isGuess === false &&
    newest.section.isClosed &&
    newest.section.trailer.containsKey("Root") &&
    mentionsEncryption(data, newest.position) === isNamed;
  if (isSound) return isNamed;
  // Without its length an attached file would count as a part of this one, and no objects can be read yet.
  const findLength = (objectNumber: number) =>
    readNumber(data, origin + (newest?.entries.offset(objectNumber) ?? -1));
  return areObjectsEncrypted(new PdfParser(data, table, findLength));
}

/** Whether a section has the name of that entry in it: damage may keep the entry itself from being read. */
function mentionsEncryption(data: Uint8Array, start: number): boolean {
  const end = new PdfReader(data, start).searchForward("startxref");
  return new PdfReader(data.subarray(start, end)).searchForward("/Encrypt") >= 0;
}

function readNumber(data: Uint8Array, start: number): number | undefined {
  const [, number] = /obj\s+(\d+)/.exec(latin1Text(data, start, start + numberRange)) ?? [];
  return number ? Number(number) : undefined;
}

function areObjectsEncrypted(parser: PdfParser): boolean {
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

/** 1 for packed data that are encrypted, -1 for what can be read, and 0 for what doesn't tell or became text on its way. */
function rateScrambling({ dataStream: data, filters }: PdfStream): number {
  const isPacked = filters[0]?.name === "FlateDecode";
  if (!isPacked) return readableText.test(latin1Text(data, 0, 16)) ? -1 : 0;
  // Such a way adds line ends, too.
  const start = data.findIndex((byte) => byte !== 10 && byte !== 13);
  if (isZlib(data.subarray(start))) return -1;
  return data.subarray(0, 32).some((byte) => byte > 127) ? 1 : 0;
}
