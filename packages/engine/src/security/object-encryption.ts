import {
  type IPdfObjectEncryption,
  type IPdfPrimitive,
  PdfArray,
  PdfDictionary,
  PdfName,
  type PdfReference,
  PdfStream,
  PdfString,
} from "../primitives/index.ts";
import { listed, toArray } from "../primitives/pdf-stream.ts";
import type { FileCipher } from "./file-cipher.ts";

/** Encrypts the strings and the data of one indirect object while it is written. */
export function createObjectEncryption(
  cipher: FileCipher,
  { objNum, genNum }: PdfReference,
): IPdfObjectEncryption {
  const encrypt = (data: Uint8Array) => cipher.encryptData(objNum, genNum, data, true);
  return {
    encryptString: (data) => (cipher.encryptsStrings ? encrypt(data) : data),
    encryptStream(stream, data, entries) {
      if (!cipher.encryptsStreams(stream.getName("Type"))) return data;
      if (!cipher.encryptsStreams()) nameCryptFilter(stream, entries, cipher.filterName);
      return encrypt(data);
    },
  };
}

/**
 * Decrypts the strings of an indirect object that was just read, and has the data of a stream decrypted
 * when they are first asked for. Call it once for each object; those of object streams are in clear.
 */
export function decryptObject(
  object: IPdfPrimitive,
  { objNum, genNum }: PdfReference,
  cipher: FileCipher,
): void {
  const decrypt = (data: Uint8Array) => cipher.encryptData(objNum, genNum, data, false);
  if (cipher.encryptsStrings) decryptStrings(object, decrypt);
  if (object instanceof PdfStream && isEncrypted(object, cipher)) object.decryptWith(decrypt);
}

function decryptStrings(value: IPdfPrimitive, decrypt: (data: Uint8Array) => Uint8Array): void {
  if (value instanceof PdfString) {
    value.decrypt(decrypt);
  } else if (value instanceof PdfArray) {
    for (const item of value.elements) decryptStrings(item, decrypt);
  } else if (value instanceof PdfDictionary) {
    for (const [key, item] of value.entries()) {
      if (!value.isPlain(key)) decryptStrings(item, decrypt);
    }
  }
}

function isEncrypted(stream: PdfStream, cipher: FileCipher): boolean {
  const type = stream.getName("Type");
  if (type === "XRef") return false;
  const filters = listed(stream.resolve("Filter"));
  const index = filters.findIndex(
    (filter) => filter instanceof PdfName && filter.value === "Crypt",
  );
  if (index >= 0) return resolveCryptFilter(stream, filters, index);
  return cipher.encryptsStreams(type);
}

/** Whether a stream that names its own encryption has any. */
function resolveCryptFilter(
  stream: PdfStream,
  filters: (IPdfPrimitive | undefined)[],
  index: number,
): boolean {
  const parameters = listed(stream.resolve("DecodeParms"));
  const named = parameters[index];
  const name = named instanceof PdfDictionary ? named.getName("Name") : undefined;
  if ((name ?? "Identity") === "Identity") {
    stream.blockEncryption = true;
    return false;
  }
  // The named filter stands in the encryption dictionary, which a save may leave out.
  stream.addItems("Filter", toArray(filters.toSpliced(index, 1)));
  stream.addItems("DecodeParms", toArray(parameters.toSpliced(index, 1)));
  if (!stream.containsKey("Type")) stream.setName("Type", "EmbeddedFile");
  stream.freezeChanges();
  return true;
}

/** Where only attachments are encrypted, each of them says so itself. */
function nameCryptFilter(
  stream: PdfStream,
  entries: Map<string, IPdfPrimitive>,
  filterName: string,
): void {
  const filters = listed(entries.get("Filter") ?? stream.resolve("Filter"));
  const parameters = listed(entries.get("DecodeParms") ?? stream.resolve("DecodeParms"));
  const named = new PdfDictionary();
  named.setName("Name", filterName);
  entries.set("Filter", toArray([new PdfName("Crypt"), ...filters]));
  entries.set("DecodeParms", toArray([named, ...filters.map((_, index) => parameters[index])]));
}
