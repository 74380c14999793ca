// ISO 32000-2, 7.3.5: name objects.

import { latin1Bytes, latin1Text, utf8Bytes, utf8Text } from "../bytes.ts";
import type { IPdfPrimitive, IPdfWriter } from "./pdf-primitive.ts";

const escapeOf: string[] = [];
for (let code = 0; code < 256; code++) {
  const character = String.fromCharCode(code);
  const regular = code > 32 && code < 127 && !"()<>[]{}/%#".includes(character);
  escapeOf.push(regular ? character : `#${code.toString(16).toUpperCase().padStart(2, "0")}`);
}

const plain = /^[!"$&'*-.0-;=?-Z\\^-z|~]*$/;

function resolveEscapes(text: string): string {
  return text.replace(/#([0-9A-Fa-f]{2})/g, (_, digits) =>
    String.fromCharCode(Number.parseInt(digits, 16)),
  );
}

/** The same name has the same canonical text, however a file writes it. */
function canonical(written: string): string {
  return plain.test(written) ? written : escapeBytes(resolveEscapes(written));
}

function escapeBytes(text: string): string {
  let result = "";
  for (let i = 0; i < text.length; i++) result += escapeOf[text.charCodeAt(i) & 0xff];
  return result;
}

export class PdfName implements IPdfPrimitive {
  /** The name without its solidus, in canonical form: comparable, and a dictionary's key. */
  readonly value: string;
  readonly #written: string;

  constructor(text = "") {
    const isPlain = plain.test(text);
    this.#written = isPlain ? text : PdfName.normalizeValue(text);
    this.value = isPlain ? text : canonical(this.#written);
  }

  /** A name as it stands in a file, one character a byte; it is written back the same. */
  static fromSource(written: string): PdfName {
    return plain.test(written) ? new PdfName(written) : new SourceName(written);
  }

  /** Escapes what cannot stand in a name; a "#" before two hexadecimal digits is left alone. */
  static normalizeValue(text: string): string {
    if (plain.test(text)) return text;
    return latin1Text(utf8Bytes(text))
      .split(/(#[0-9A-Fa-f]{2})/)
      .map((part, index) => (index % 2 === 1 ? part : escapeBytes(part)))
      .join("");
  }

  /** The readable text of a name's value. */
  static decodeName(value: string): string {
    const bytes = latin1Bytes(resolveEscapes(value));
    return utf8Text(bytes) ?? latin1Text(bytes);
  }

  /** The text as it is written, without the solidus. */
  get written(): string {
    return this.#written;
  }

  equals(other: unknown): boolean {
    return other instanceof PdfName && other.value === this.value;
  }

  toString(): string {
    return `/${this.written}`;
  }

  save(writer: IPdfWriter): void {
    writer.write(this.toString());
  }

  cloneObject(): PdfName {
    return this;
  }
}

class SourceName extends PdfName {
  readonly #source: string;

  constructor(source: string) {
    super(canonical(source));
    this.#source = source;
  }

  override get written(): string {
    return this.#source;
  }
}
