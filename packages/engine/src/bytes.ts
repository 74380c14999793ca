// Both exist in browsers and in Node; the language's own library does not declare them.
declare const TextDecoder: {
  new (label: string, options?: { fatal?: boolean }): { decode(data: Uint8Array): string };
};
declare const TextEncoder: { new (): { encode(text: string): Uint8Array } };

const encoder = new TextEncoder();
const chunkLength = 0x2000;

/** Text made of file bytes: one character a byte. */
export function latin1Text(data: Uint8Array, start = 0, end = data.length): string {
  if (end - start <= chunkLength) {
    return String.fromCharCode.apply(null, data.subarray(start, end) as unknown as number[]);
  }
  const parts: string[] = [];
  for (let at = start; at < end; at += chunkLength) {
    const chunk = data.subarray(at, Math.min(at + chunkLength, end));
    parts.push(String.fromCharCode.apply(null, chunk as unknown as number[]));
  }
  return parts.join("");
}

/** The low byte of each character: the reverse of {@link latin1Text}. */
export function latin1Bytes(text: string): Uint8Array {
  const data = new Uint8Array(text.length);
  for (let i = 0; i < text.length; i++) data[i] = text.charCodeAt(i);
  return data;
}

/** The bytes from `start` to before `end` as one number, the highest first. */
export function bigEndianNumber(data: Uint8Array, start = 0, end = data.length): number {
  let value = 0;
  for (let at = start; at < end; at++) value = value * 256 + data[at];
  return value;
}

export function isAscii(text: string): boolean {
  for (let i = 0; i < text.length; i++) if (text.charCodeAt(i) > 127) return false;
  return true;
}

export function utf8Bytes(text: string): Uint8Array {
  return encoder.encode(text);
}

/** Decodes UTF-8; undefined when the bytes are not valid UTF-8. */
export function utf8Text(data: Uint8Array): string | undefined {
  try {
    return new TextDecoder("utf-8", { fatal: true }).decode(data);
  } catch {
    return undefined;
  }
}

/** UTF-16BE without its mark; a lone surrogate or a single last byte becomes U+FFFD. */
export function decodeBigEndian(data: Uint8Array, start = 0, end = data.length): string {
  let at = start;
  if (end - at >= 2 && data[at] === 0xfe && data[at + 1] === 0xff) at += 2;
  // Not slice(), which is no copy for Node's own kind of bytes.
  const swapped = new Uint8Array(data.subarray(at, end));
  for (let i = 0; i + 1 < swapped.length; i += 2) {
    swapped[i] = data[at + i + 1];
    swapped[i + 1] = data[at + i];
  }
  return decodeLittleEndian(swapped);
}

export function decodeLittleEndian(data: Uint8Array): string {
  return decodeText(data, "utf-16le");
}

/** Decodes text by the name that the Web has for its encoding. */
export function decodeText(data: Uint8Array, encoding: string): string {
  return new TextDecoder(encoding).decode(data);
}

/** UTF-16BE, two bytes a code unit, without a mark. */
export function encodeBigEndian(text: string): Uint8Array {
  const wellFormed = toWellFormed(text);
  const data = new Uint8Array(wellFormed.length * 2);
  for (let i = 0; i < wellFormed.length; i++) {
    const unit = wellFormed.charCodeAt(i);
    data[2 * i] = unit >> 8;
    data[2 * i + 1] = unit;
  }
  return data;
}

function toWellFormed(text: string): string {
  return text.replace(/\p{Surrogate}/gu, "\ufffd");
}

export function equalBytes(a: Uint8Array, b: Uint8Array): boolean {
  if (a.length !== b.length) return false;
  for (let i = 0; i < a.length; i++) if (a[i] !== b[i]) return false;
  return true;
}

/** Bytes appended one piece after the other; the buffer doubles when it is full. */
export class ByteBuffer {
  #data: Uint8Array;
  #length = 0;

  constructor(capacity = 1024) {
    this.#data = new Uint8Array(capacity);
  }

  get length(): number {
    return this.#length;
  }

  /** What was written so far, as a view that stays valid until the next append. */
  get view(): Uint8Array {
    return this.#data.subarray(0, this.#length);
  }

  append(data: Uint8Array): void {
    this.#reserve(data.length);
    this.#data.set(data, this.#length);
    this.#length += data.length;
  }

  /** Appends the low byte of each character. */
  appendLatin1(text: string): void {
    this.#reserve(text.length);
    const data = this.#data;
    let at = this.#length;
    for (let i = 0; i < text.length; i++) data[at++] = text.charCodeAt(i);
    this.#length = at;
  }

  #reserve(count: number): void {
    const needed = this.#length + count;
    if (needed <= this.#data.length) return;
    const grown = new Uint8Array(Math.max(needed, this.#data.length * 2));
    grown.set(this.view);
    this.#data = grown;
  }
}
