import { PdfArgumentError } from "../errors.ts";

const BLOCK_SIZE = 16;

// All words are packed with the standard's first byte in the lowest eight bits. They are kept as
// signed 32-bit integers, which the script engine holds in registers without boxing.
const sBox = new Uint8Array(256);
const inverseSBox = new Uint8Array(256);
// A round's substitution, row shift and column mix in one lookup for each byte of a word; the
// tables after the first are the first one turned by one byte each.
const encryptionTables = [0, 1, 2, 3].map(() => new Int32Array(256));
const decryptionTables = [0, 1, 2, 3].map(() => new Int32Array(256));
buildTables();

const [E0, E1, E2, E3] = encryptionTables;
const [D0, D1, D2, D3] = decryptionTables;

function double(x: number): number {
  return ((x << 1) ^ (x & 0x80 ? 0x11b : 0)) & 0xff;
}

function buildTables(): void {
  // Powers of the generator 3 and their logarithms give products and inverses in the field.
  const power = new Uint8Array(255);
  const logarithm = new Uint8Array(256);
  for (let i = 0, x = 1; i < 255; i++, x ^= double(x)) {
    power[i] = x;
    logarithm[x] = i;
  }
  const multiply = (a: number, b: number) =>
    a && b ? power[(logarithm[a] + logarithm[b]) % 255] : 0;

  for (let x = 0; x < 256; x++) {
    const inverse = x ? power[(255 - logarithm[x]) % 255] : 0;
    const spread = inverse * 0x101;
    const s =
      (inverse ^ (spread >> 4) ^ (spread >> 5) ^ (spread >> 6) ^ (spread >> 7) ^ 0x63) & 0xff;
    sBox[x] = s;
    inverseSBox[s] = x;
    const forward = multiply(s, 2) | (s << 8) | (s << 16) | (multiply(s, 3) << 24);
    const backward =
      multiply(x, 14) | (multiply(x, 9) << 8) | (multiply(x, 13) << 16) | (multiply(x, 11) << 24);
    for (let table = 0; table < 4; table++) {
      encryptionTables[table][x] = rotateLeft(forward, 8 * table);
      decryptionTables[table][s] = rotateLeft(backward, 8 * table);
    }
  }
}

function rotateLeft(word: number, bits: number): number {
  return (word << bits) | (word >>> (32 - bits));
}

function substituteWord(word: number): number {
  return (
    sBox[word & 0xff] |
    (sBox[(word >>> 8) & 0xff] << 8) |
    (sBox[(word >>> 16) & 0xff] << 16) |
    (sBox[word >>> 24] << 24)
  );
}

function expandKey(key: Uint8Array): Int32Array {
  const keyWords = key.length / 4;
  if (keyWords !== 4 && keyWords !== 6 && keyWords !== 8) {
    throw new PdfArgumentError("Key length not 128/192/256 bits.", {
      name: "keyLength",
      value: Math.floor(keyWords),
    });
  }
  const words = new Int32Array(4 * (keyWords + 7));
  for (let i = 0; i < keyWords; i++) {
    words[i] = readWord(key, 4 * i);
  }
  let roundConstant = 1;
  for (let i = keyWords; i < words.length; i++) {
    let word = words[i - 1];
    if (i % keyWords === 0) {
      word = substituteWord(rotateLeft(word, 24)) ^ roundConstant;
      roundConstant = double(roundConstant);
    } else if (keyWords > 6 && i % keyWords === 4) {
      word = substituteWord(word);
    }
    words[i] = words[i - keyWords] ^ word;
  }
  return words;
}

/** Round keys for the equivalent inverse cipher: the inner ones pass the inverse column mix. */
function invertKey(words: Int32Array): Int32Array {
  return words.map((word, i) =>
    i < 4 || i >= words.length - 4
      ? word
      : D0[sBox[word & 0xff]] ^
        D1[sBox[(word >>> 8) & 0xff]] ^
        D2[sBox[(word >>> 16) & 0xff]] ^
        D3[sBox[word >>> 24]],
  );
}

function readWord(bytes: Uint8Array, at: number): number {
  return bytes[at] | (bytes[at + 1] << 8) | (bytes[at + 2] << 16) | (bytes[at + 3] << 24);
}

function writeWord(bytes: Uint8Array, at: number, word: number): void {
  bytes[at] = word;
  bytes[at + 1] = word >>> 8;
  bytes[at + 2] = word >>> 16;
  bytes[at + 3] = word >>> 24;
}

/** AES (FIPS-197) in cipher-block-chaining mode, in one direction, on whole blocks. */
export class AesEngine {
  readonly #isEncryption: boolean;
  readonly #key: Int32Array;
  /** The last ciphertext block, at first the initialisation vector. */
  readonly #chain = new Int32Array(4);

  constructor(isEncryption: boolean, key: Uint8Array, iv?: Uint8Array) {
    this.#isEncryption = isEncryption;
    const words = expandKey(key);
    this.#key = isEncryption ? words : invertKey(words);
    if (iv) {
      if (iv.length !== BLOCK_SIZE) {
        throw new PdfArgumentError("Invalid size in block");
      }
      for (let i = 0; i < 4; i++) {
        this.#chain[i] = readWord(iv, 4 * i);
      }
    }
  }

  /**
   * Processes all of `input`, whose length is a multiple of 16, into `output`, which may be the
   * same array. The next call goes on from the last block of this one.
   */
  process(input: Uint8Array, output: Uint8Array): void {
    if (input.length % BLOCK_SIZE !== 0) {
      throw new PdfArgumentError(`Not multiple of block: ${input.length}`);
    }
    if (this.#isEncryption) {
      this.#encrypt(input, output);
    } else {
      this.#decrypt(input, output);
    }
  }

  #encrypt(input: Uint8Array, output: Uint8Array): void {
    const key = this.#key;
    const last = key.length - 4;
    const chain = this.#chain;
    let c0 = chain[0];
    let c1 = chain[1];
    let c2 = chain[2];
    let c3 = chain[3];
    for (let at = 0; at < input.length; at += BLOCK_SIZE) {
      c0 ^= readWord(input, at) ^ key[0];
      c1 ^= readWord(input, at + 4) ^ key[1];
      c2 ^= readWord(input, at + 8) ^ key[2];
      c3 ^= readWord(input, at + 12) ^ key[3];
      for (let k = 4; k < last; k += 4) {
        const t0 =
          E0[c0 & 0xff] ^ E1[(c1 >>> 8) & 0xff] ^ E2[(c2 >>> 16) & 0xff] ^ E3[c3 >>> 24] ^ key[k];
        const t1 =
          E0[c1 & 0xff] ^
          E1[(c2 >>> 8) & 0xff] ^
          E2[(c3 >>> 16) & 0xff] ^
          E3[c0 >>> 24] ^
          key[k + 1];
        const t2 =
          E0[c2 & 0xff] ^
          E1[(c3 >>> 8) & 0xff] ^
          E2[(c0 >>> 16) & 0xff] ^
          E3[c1 >>> 24] ^
          key[k + 2];
        c3 =
          E0[c3 & 0xff] ^
          E1[(c0 >>> 8) & 0xff] ^
          E2[(c1 >>> 16) & 0xff] ^
          E3[c2 >>> 24] ^
          key[k + 3];
        c0 = t0;
        c1 = t1;
        c2 = t2;
      }
      const t0 = joinBytes(sBox, c0, c1, c2, c3) ^ key[last];
      const t1 = joinBytes(sBox, c1, c2, c3, c0) ^ key[last + 1];
      const t2 = joinBytes(sBox, c2, c3, c0, c1) ^ key[last + 2];
      c3 = joinBytes(sBox, c3, c0, c1, c2) ^ key[last + 3];
      c0 = t0;
      c1 = t1;
      c2 = t2;
      writeWord(output, at, c0);
      writeWord(output, at + 4, c1);
      writeWord(output, at + 8, c2);
      writeWord(output, at + 12, c3);
    }
    chain[0] = c0;
    chain[1] = c1;
    chain[2] = c2;
    chain[3] = c3;
  }

  #decrypt(input: Uint8Array, output: Uint8Array): void {
    const key = this.#key;
    const last = key.length - 4;
    const chain = this.#chain;
    let p0 = chain[0];
    let p1 = chain[1];
    let p2 = chain[2];
    let p3 = chain[3];
    for (let at = 0; at < input.length; at += BLOCK_SIZE) {
      const i0 = readWord(input, at);
      const i1 = readWord(input, at + 4);
      const i2 = readWord(input, at + 8);
      const i3 = readWord(input, at + 12);
      let c0 = i0 ^ key[last];
      let c1 = i1 ^ key[last + 1];
      let c2 = i2 ^ key[last + 2];
      let c3 = i3 ^ key[last + 3];
      for (let k = last - 4; k > 0; k -= 4) {
        const t0 =
          D0[c0 & 0xff] ^ D1[(c3 >>> 8) & 0xff] ^ D2[(c2 >>> 16) & 0xff] ^ D3[c1 >>> 24] ^ key[k];
        const t1 =
          D0[c1 & 0xff] ^
          D1[(c0 >>> 8) & 0xff] ^
          D2[(c3 >>> 16) & 0xff] ^
          D3[c2 >>> 24] ^
          key[k + 1];
        const t2 =
          D0[c2 & 0xff] ^
          D1[(c1 >>> 8) & 0xff] ^
          D2[(c0 >>> 16) & 0xff] ^
          D3[c3 >>> 24] ^
          key[k + 2];
        c3 =
          D0[c3 & 0xff] ^
          D1[(c2 >>> 8) & 0xff] ^
          D2[(c1 >>> 16) & 0xff] ^
          D3[c0 >>> 24] ^
          key[k + 3];
        c0 = t0;
        c1 = t1;
        c2 = t2;
      }
      writeWord(output, at, joinBytes(inverseSBox, c0, c3, c2, c1) ^ key[0] ^ p0);
      writeWord(output, at + 4, joinBytes(inverseSBox, c1, c0, c3, c2) ^ key[1] ^ p1);
      writeWord(output, at + 8, joinBytes(inverseSBox, c2, c1, c0, c3) ^ key[2] ^ p2);
      writeWord(output, at + 12, joinBytes(inverseSBox, c3, c2, c1, c0) ^ key[3] ^ p3);
      p0 = i0;
      p1 = i1;
      p2 = i2;
      p3 = i3;
    }
    chain[0] = p0;
    chain[1] = p1;
    chain[2] = p2;
    chain[3] = p3;
  }
}

/** The last round: one substituted byte of each word, without a column mix. */
function joinBytes(box: Uint8Array, a: number, b: number, c: number, d: number): number {
  return (
    box[a & 0xff] |
    (box[(b >>> 8) & 0xff] << 8) |
    (box[(c >>> 16) & 0xff] << 16) |
    (box[d >>> 24] << 24)
  );
}
