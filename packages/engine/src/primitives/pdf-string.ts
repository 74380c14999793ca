// ISO 32000-2, 7.3.4 and 7.9.2: string objects and what they hold.

import {
  decodeBigEndian,
  decodeLittleEndian,
  encodeBigEndian,
  isAscii,
  latin1Bytes,
  latin1Text,
  utf8Text,
} from "../bytes.ts";
import { decodePdfDocText } from "./pdf-doc-encoding.ts";
import type { IPdfPrimitive, IPdfWriter } from "./pdf-primitive.ts";

/** A string keeps the bytes and the form it was read with; its text is made from them on demand. */
export class PdfString implements IPdfPrimitive {
  #data: Uint8Array;
  #isHex: boolean;

  constructor(content: string | Uint8Array, isHex = false) {
    this.#data = typeof content === "string" ? textBytes(content) : content;
    this.#isHex = isHex;
  }

  /** A string of given bytes: identifiers, keys, glyph codes, and whatever is read from a file. */
  static fromBytes(data: Uint8Array, isHex = true): PdfString {
    return new PdfString(data, isHex);
  }

  get data(): Uint8Array {
    return this.#data;
  }

  /** Whether the string is written in hexadecimal form. */
  get isHex(): boolean {
    return this.#isHex;
  }

  get value(): string {
    const data = this.#data;
    if (data[0] === 0xfe && data[1] === 0xff) return decodeBigEndian(data, 2);
    // Not allowed, but some programs write the other byte order.
    if (data[0] === 0xff && data[1] === 0xfe) return decodeLittleEndian(data.subarray(2));
    if (data[0] === 0xef && data[1] === 0xbb && data[2] === 0xbf) {
      return utf8Text(data.subarray(3)) ?? latin1Text(data, 3);
    }
    return decodePdfDocText(data);
  }

  set value(text: string) {
    this.#data = textBytes(text);
    this.#isHex = false;
  }

  /** Puts the plain bytes in place of the encrypted ones that were read. */
  decrypt(decryptData: (data: Uint8Array) => Uint8Array): void {
    this.#data = decryptData(this.#data);
  }

  save(writer: IPdfWriter): void {
    const data = writer.encryption?.encryptString(this.#data) ?? this.#data;
    writer.write(this.#isHex ? hexadecimalForm(data) : literalForm(data));
  }

  cloneObject(): PdfString {
    return PdfString.fromBytes(this.#data.slice(), this.#isHex);
  }
}

/** Plain ASCII as it is, any other text as UTF-16BE with its mark. */
function textBytes(text: string): Uint8Array {
  return isAscii(text) ? latin1Bytes(text) : encodeBigEndian(`\ufeff${text}`);
}

/** What follows the backslash of an escaped byte. A bare CR would be read back as a line feed. */
const escapes = new Uint8Array(256);
escapes[13] = 114;
for (const byte of [40, 41, 92]) escapes[byte] = byte;

function literalForm(data: Uint8Array): Uint8Array {
  let extra = 2;
  for (const byte of data) if (escapes[byte]) extra++;
  const form = new Uint8Array(data.length + extra);
  let at = 0;
  form[at++] = 40;
  for (const byte of data) {
    if (escapes[byte]) form[at++] = 92;
    form[at++] = escapes[byte] || byte;
  }
  form[at] = 41;
  return form;
}

const digits = "0123456789ABCDEF";

function hexadecimalForm(data: Uint8Array): Uint8Array {
  const form = new Uint8Array(2 * data.length + 2);
  form[0] = 60;
  data.forEach((byte, index) => {
    form[2 * index + 1] = digits.charCodeAt(byte >> 4);
    form[2 * index + 2] = digits.charCodeAt(byte & 15);
  });
  form[form.length - 1] = 62;
  return form;
}
