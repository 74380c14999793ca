import { PdfArgumentError } from "../errors.ts";

const BLOCK_SIZE = 16;

// All words are packed with the standard's first byte in the lowest eight bits. They are kept as
// signed 32-bit integers, which the script engine holds in registers without boxing.
const sBox = new Uint8Array(256);
const inverseSBox = new Uint8Array(256);
// A round's substitution, row shift and column mix in one lookup for each byte of a word; the
// tables after the first are the first one turned by one byte each.
const E0 = new Int32Array(256);
const E1 = new Int32Array(256);
const E2 = new Int32Array(256);
const E3 = new Int32Array(256);
const D0 = new Int32Array(256);
const D1 = new Int32Array(256);
const D2 = new Int32Array(256);
const D3 = new Int32Array(256);
buildTables();

/** The round keys of the engine at work: the script engine reads constant arrays faster than those it is handed. */
const keys = new Int32Array(60);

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
    [E0, E1, E2, E3].forEach((table, turn) => {
      table[x] = rotateLeft(forward, 8 * turn);
    });
    [D0, D1, D2, D3].forEach((table, turn) => {
      table[s] = rotateLeft(backward, 8 * turn);
    });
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

/**
 * Round keys for the equivalent inverse cipher, in the order of their use: the inner ones pass the inverse column mix.
 * The second and the fourth word are exchanged, which makes the steps of decryption those of encryption.
 */
function invertKey(words: Int32Array): Int32Array {
  return words.map((_, i) => {
    const word = words[words.length - 4 - (i & ~3) + (-i & 3)];
    return i < 4 || i >= words.length - 4
      ? word
      : D0[sBox[word & 0xff]] ^
          D1[sBox[(word >>> 8) & 0xff]] ^
          D2[sBox[(word >>> 16) & 0xff]] ^
          D3[sBox[word >>> 24]];
  });
}

function readWord(bytes: Uint8Array, at: number): number {
  return bytes[at] | (bytes[at + 1] << 8) | (bytes[at + 2] << 16) | (bytes[at + 3] << 24);
}

const isLowestFirst = new Uint8Array(Int32Array.of(1).buffer)[0] === 1;

/** Calls `change` with the words of some bytes: in place where the machine packs them as we do, else with a copy. */
function changeWords(bytes: Uint8Array, change: (words: Int32Array) => void): void {
  if (isLowestFirst && bytes.byteOffset % 4 === 0) {
    change(new Int32Array(bytes.buffer, bytes.byteOffset, bytes.length / 4));
    return;
  }
  const words = new Int32Array(bytes.length / 4).map((_, i) => readWord(bytes, 4 * i));
  change(words);
  for (let at = 0; at < bytes.length; at++) bytes[at] = words[at >> 2] >>> (8 * (at & 3));
}

/**
 * Encrypts a block in place; `end` is where the last three rounds' keys begin. Its twin below has tables of its own, as
 * those too are read faster for being constant.
 */
function encryptBlock(
  words: Int32Array,
  at: number,
  previous: Int32Array,
  from: number,
  end: number,
): void {
  let s0 = words[at] ^ previous[from] ^ keys[0];
  let s1 = words[at + 1] ^ previous[from + 1] ^ keys[1];
  let s2 = words[at + 2] ^ previous[from + 2] ^ keys[2];
  let s3 = words[at + 3] ^ previous[from + 3] ^ keys[3];
  let [t0, t1, t2, t3] = [0, 0, 0, 0];
  let k = 4;
  for (; k < end; k += 8) {
    t0 = E0[s0 & 0xff] ^ E1[(s1 >>> 8) & 0xff] ^ E2[(s2 >>> 16) & 0xff] ^ E3[s3 >>> 24] ^ keys[k];
    t1 =
      E0[s1 & 0xff] ^ E1[(s2 >>> 8) & 0xff] ^ E2[(s3 >>> 16) & 0xff] ^ E3[s0 >>> 24] ^ keys[k + 1];
    t2 =
      E0[s2 & 0xff] ^ E1[(s3 >>> 8) & 0xff] ^ E2[(s0 >>> 16) & 0xff] ^ E3[s1 >>> 24] ^ keys[k + 2];
    t3 =
      E0[s3 & 0xff] ^ E1[(s0 >>> 8) & 0xff] ^ E2[(s1 >>> 16) & 0xff] ^ E3[s2 >>> 24] ^ keys[k + 3];
    s0 =
      E0[t0 & 0xff] ^ E1[(t1 >>> 8) & 0xff] ^ E2[(t2 >>> 16) & 0xff] ^ E3[t3 >>> 24] ^ keys[k + 4];
    s1 =
      E0[t1 & 0xff] ^ E1[(t2 >>> 8) & 0xff] ^ E2[(t3 >>> 16) & 0xff] ^ E3[t0 >>> 24] ^ keys[k + 5];
    s2 =
      E0[t2 & 0xff] ^ E1[(t3 >>> 8) & 0xff] ^ E2[(t0 >>> 16) & 0xff] ^ E3[t1 >>> 24] ^ keys[k + 6];
    s3 =
      E0[t3 & 0xff] ^ E1[(t0 >>> 8) & 0xff] ^ E2[(t1 >>> 16) & 0xff] ^ E3[t2 >>> 24] ^ keys[k + 7];
  }
  t0 = E0[s0 & 0xff] ^ E1[(s1 >>> 8) & 0xff] ^ E2[(s2 >>> 16) & 0xff] ^ E3[s3 >>> 24] ^ keys[k];
  t1 = E0[s1 & 0xff] ^ E1[(s2 >>> 8) & 0xff] ^ E2[(s3 >>> 16) & 0xff] ^ E3[s0 >>> 24] ^ keys[k + 1];
  t2 = E0[s2 & 0xff] ^ E1[(s3 >>> 8) & 0xff] ^ E2[(s0 >>> 16) & 0xff] ^ E3[s1 >>> 24] ^ keys[k + 2];
  t3 = E0[s3 & 0xff] ^ E1[(s0 >>> 8) & 0xff] ^ E2[(s1 >>> 16) & 0xff] ^ E3[s2 >>> 24] ^ keys[k + 3];
  words[at] = joinBytes(sBox, t0, t1, t2, t3) ^ keys[k + 4];
  words[at + 1] = joinBytes(sBox, t1, t2, t3, t0) ^ keys[k + 5];
  words[at + 2] = joinBytes(sBox, t2, t3, t0, t1) ^ keys[k + 6];
  words[at + 3] = joinBytes(sBox, t3, t0, t1, t2) ^ keys[k + 7];
}

/** Decrypts a block in place, by the same steps on exchanged words. */
function decryptBlock(
  words: Int32Array,
  at: number,
  previous: Int32Array,
  from: number,
  end: number,
): void {
  let s0 = words[at] ^ keys[0];
  let s1 = words[at + 3] ^ keys[1];
  let s2 = words[at + 2] ^ keys[2];
  let s3 = words[at + 1] ^ keys[3];
  let [t0, t1, t2, t3] = [0, 0, 0, 0];
  let k = 4;
  for (; k < end; k += 8) {
    t0 = D0[s0 & 0xff] ^ D1[(s1 >>> 8) & 0xff] ^ D2[(s2 >>> 16) & 0xff] ^ D3[s3 >>> 24] ^ keys[k];
    t1 =
      D0[s1 & 0xff] ^ D1[(s2 >>> 8) & 0xff] ^ D2[(s3 >>> 16) & 0xff] ^ D3[s0 >>> 24] ^ keys[k + 1];
    t2 =
      D0[s2 & 0xff] ^ D1[(s3 >>> 8) & 0xff] ^ D2[(s0 >>> 16) & 0xff] ^ D3[s1 >>> 24] ^ keys[k + 2];
    t3 =
      D0[s3 & 0xff] ^ D1[(s0 >>> 8) & 0xff] ^ D2[(s1 >>> 16) & 0xff] ^ D3[s2 >>> 24] ^ keys[k + 3];
    s0 =
      D0[t0 & 0xff] ^ D1[(t1 >>> 8) & 0xff] ^ D2[(t2 >>> 16) & 0xff] ^ D3[t3 >>> 24] ^ keys[k + 4];
    s1 =
      D0[t1 & 0xff] ^ D1[(t2 >>> 8) & 0xff] ^ D2[(t3 >>> 16) & 0xff] ^ D3[t0 >>> 24] ^ keys[k + 5];
    s2 =
      D0[t2 & 0xff] ^ D1[(t3 >>> 8) & 0xff] ^ D2[(t0 >>> 16) & 0xff] ^ D3[t1 >>> 24] ^ keys[k + 6];
    s3 =
      D0[t3 & 0xff] ^ D1[(t0 >>> 8) & 0xff] ^ D2[(t1 >>> 16) & 0xff] ^ D3[t2 >>> 24] ^ keys[k + 7];
  }
  t0 = D0[s0 & 0xff] ^ D1[(s1 >>> 8) & 0xff] ^ D2[(s2 >>> 16) & 0xff] ^ D3[s3 >>> 24] ^ keys[k];
  t1 = D0[s1 & 0xff] ^ D1[(s2 >>> 8) & 0xff] ^ D2[(s3 >>> 16) & 0xff] ^ D3[s0 >>> 24] ^ keys[k + 1];
  t2 = D0[s2 & 0xff] ^ D1[(s3 >>> 8) & 0xff] ^ D2[(s0 >>> 16) & 0xff] ^ D3[s1 >>> 24] ^ keys[k + 2];
  t3 = D0[s3 & 0xff] ^ D1[(s0 >>> 8) & 0xff] ^ D2[(s1 >>> 16) & 0xff] ^ D3[s2 >>> 24] ^ keys[k + 3];
  words[at] = joinBytes(inverseSBox, t0, t1, t2, t3) ^ keys[k + 4] ^ previous[from];
  words[at + 3] = joinBytes(inverseSBox, t1, t2, t3, t0) ^ keys[k + 5] ^ previous[from + 3];
  words[at + 2] = joinBytes(inverseSBox, t2, t3, t0, t1) ^ keys[k + 6] ^ previous[from + 2];
  words[at + 1] = joinBytes(inverseSBox, t3, t0, t1, t2) ^ keys[k + 7] ^ previous[from + 1];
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

/** AES (FIPS-197) in cipher-block-chaining mode, in one direction, on whole blocks. */
export class AesEngine {
  readonly #isEncryption: boolean;
  readonly #keys: Int32Array;
  /** The last ciphertext block, at first the initialisation vector. */
  readonly #chain = new Int32Array(4);

  constructor(isEncryption: boolean, key: Uint8Array, iv?: Uint8Array) {
    this.#isEncryption = isEncryption;
    this.#keys = isEncryption ? expandKey(key) : invertKey(expandKey(key));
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
    if (input !== output) output.set(input);
    const change = this.#isEncryption ? encryptChain : decryptChain;
    changeWords(output.subarray(0, input.length), (words) =>
      change(words, this.#keys, this.#chain),
    );
  }
}

function encryptChain(words: Int32Array, roundKeys: Int32Array, chain: Int32Array): void {
  keys.set(roundKeys);
  const end = roundKeys.length - 8;
  encryptBlock(words, 0, chain, 0, end);
  for (let at = 4; at < words.length; at += 4) encryptBlock(words, at, words, at - 4, end);
  chain.set(words.subarray(-4));
}

/** Goes from the end to the beginning, where each block still finds the ciphertext before it. */
function decryptChain(words: Int32Array, roundKeys: Int32Array, chain: Int32Array): void {
  keys.set(roundKeys);
  const end = roundKeys.length - 8;
  const last = words.slice(-4);
  for (let at = words.length - 4; at > 0; at -= 4) decryptBlock(words, at, words, at - 4, end);
  decryptBlock(words, 0, chain, 0, end);
  chain.set(last);
}
