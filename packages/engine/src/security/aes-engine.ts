// FIPS 197: the Advanced Encryption Standard.

import { PdfArgumentError } from "../errors.ts";

/**
 * Encrypts or decrypts whole 16-byte blocks with AES in chaining mode. Loading the module fills
 * the substitution and round tables once; an engine then expands its key once and keeps the round
 * keys in the order its direction uses them. Each call to `process` copies the input to the
 * output, views or packs it as 32-bit words, and runs one of two unrolled loops over those words
 * in place. The tables and the `keys` scratch array are shared by all engines, while the chain
 * block belongs to one engine and carries over from call to call, so the pieces of one message
 * must be passed in order.
 */
const BLOCK_SIZE = 16;

// All words are packed with the standard's first byte in the lowest eight bits. They are kept as
// signed 32-bit integers, which the script engine holds in registers without boxing.
const sBox = new Uint8Array(256);
/**
 * Undoes `sBox`. Only the last round of decryption reads it; the other rounds find the inverse
 * substitution already built into the D tables.
 */
const inverseSBox = new Uint8Array(256);
// A round's substitution, row shift and column mix in one lookup for each byte of a word; the
// tables after the first are the first one turned by one byte each.
const E0 = new Int32Array(256);
const E1 = new Int32Array(256);
const E2 = new Int32Array(256);
const E3 = new Int32Array(256);
/**
 * The decryption tables are indexed by a substituted byte s and hold multiples of the byte x that
 * it came from, so a lookup undoes the substitution and the column mix together.
 */
const D0 = new Int32Array(256);
const D1 = new Int32Array(256);
const D2 = new Int32Array(256);
const D3 = new Int32Array(256);
// Has to stand below the tables: the function is hoisted, but the constants it fills can't be
// touched before their declarations have run.
buildTables();

/** The round keys of the engine at work, shorter ones at the end. */
const keys = new Int32Array(60);

/**
 * Multiplies by 2 in the field of 256 elements. When the top bit is shifted out, the field
 * polynomial 0x11b brings the result back into a byte: 0x80 becomes 0x100 ^ 0x11b = 0x1b.
 */
function double(x: number): number {
  return ((x << 1) ^ (x & 0x80 ? 0x11b : 0)) & 0xff;
}

/**
 * Computes all ten tables from field arithmetic in one pass over the 256 byte values. It runs
 * once, so clarity counts for more here than in the rounds.
 */
function buildTables(): void {
  // Powers of the generator 3 and their logarithms give products and inverses in the field.
  const power = new Uint8Array(255);
  // Zero has no logarithm, and its entry merely stays 0, the same as that of 1. Code that looks up
  // a logarithm must therefore deal with zero first.
  const logarithm = new Uint8Array(256);
  // x ^ double(x) is 3 times x, so x runs through 1, 3, 5, 15, 17 and so on, and meets each of the
  // 255 nonzero bytes once before it would return to 1.
  for (let i = 0, x = 1; i < 255; i++, x ^= double(x)) {
    power[i] = x;
    logarithm[x] = i;
  }
  // Adds logarithms to multiply. The sum can reach 508, and the remainder takes it back into the
  // table, since the powers repeat after 255 steps. For 2 times 3 the logarithms are 25 and 1, and
  // power[26] is 6.
  const multiply = (a: number, b: number) =>
    a && b ? power[(logarithm[a] + logarithm[b]) % 255] : 0;

  for (let x = 0; x < 256; x++) {
    // The inverse has the negated logarithm. For x = 1 that is 255 - 0, which the remainder turns
    // into 0, so 1 is its own inverse. Zero has none and is mapped to 0, as the standard wants.
    const inverse = x ? power[(255 - logarithm[x]) % 255] : 0;
    // Puts the byte twice side by side, so that a right shift whose low eight bits are kept acts
    // as a rotation of the byte. With an inverse of 1 the shifts by 4 to 7 give 0x10, 0x08, 0x04
    // and 0x02; together with 1 and 0x63 that makes 0x7c, the entry for x = 1.
    const spread = inverse * 0x101;
    const s =
      (inverse ^ (spread >> 4) ^ (spread >> 5) ^ (spread >> 6) ^ (spread >> 7) ^ 0x63) & 0xff;
    sBox[x] = s;
    inverseSBox[s] = x;
    // One column of the mix, with factors 2, 1, 1, 3 from the lowest byte up. For x = 0, s is 0x63
    // and the word is 0xa56363c6.
    const forward = multiply(s, 2) | (s << 8) | (s << 16) | (multiply(s, 3) << 24);
    // The column of the inverse mix, with factors 14, 9, 13, 11. It is made from x, not s, because
    // decryption starts from s and has to arrive at x.
    const backward =
      multiply(x, 14) | (multiply(x, 9) << 8) | (multiply(x, 13) << 16) | (multiply(x, 11) << 24);
    [E0, E1, E2, E3].forEach((table, turn) => {
      table[x] = rotateLeft(forward, 8 * turn);
    });
    [D0, D1, D2, D3].forEach((table, turn) => {
      // Stored under s, unlike the encryption tables, which are stored under x. The substitution
      // is one-to-one, so this fills each slot exactly once.
      table[s] = rotateLeft(backward, 8 * turn);
    });
  }
}

/**
 * A turn by 0 works too: shift counts are taken modulo 32, so `>>> 32` leaves the word as it is
 * and the two halves are equal. The `|` makes the result a signed 32-bit integer again.
 */
function rotateLeft(word: number, bits: number): number {
  return (word << bits) | (word >>> (32 - bits));
}

/**
 * Substitutes the four bytes separately, each staying in its place. The topmost needs no mask, as
 * `>>>` fills with zeros.
 */
function substituteWord(word: number): number {
  return (
    sBox[word & 0xff] |
    (sBox[(word >>> 8) & 0xff] << 8) |
    (sBox[(word >>> 16) & 0xff] << 16) |
    (sBox[word >>> 24] << 24)
  );
}

/**
 * Produces four words for the initial key addition and four for each round. Keys of 16, 24 and 32
 * bytes give 44, 52 and 60 words, that is 10, 12 and 14 rounds.
 */
function expandKey(key: Uint8Array): Int32Array {
  const keyWords = key.length / 4;
  // Also turns away lengths that are no multiple of four, since their quotient is a fraction: 17
  // bytes give 4.25. The error reports the rounded-down number of words, not of bytes.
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
  // Each word builds on its predecessor and on the word one key length back, so they can only be
  // made in ascending order.
  for (let i = keyWords; i < words.length; i++) {
    let word = words[i - 1];
    if (i % keyWords === 0) {
      // With the first byte lowest, a left turn by 24 bits moves each byte one place towards the
      // front, which is the standard's word rotation. The constant lands in the first byte for the
      // same reason.
      word = substituteWord(rotateLeft(word, 24)) ^ roundConstant;
      // Doubling in the field, not plain doubling: after 0x80 come 0x1b and 0x36, the last of
      // which a 16-byte key needs in its tenth step.
      roundConstant = double(roundConstant);
    } else if (keyWords > 6 && i % keyWords === 4) {
      // Only 32-byte keys have this additional substitution halfway through each group of eight
      // words; it comes without rotation or constant.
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
    // Takes the groups of four from last to first and, within a group, the order 0, 3, 2, 1. Of 44
    // words, i = 0 to 3 read 40, 43, 42, 41 and i = 4 to 7 read 36, 39, 38, 37.
    const word = words[words.length - 4 - (i & ~3) + (-i & 3)];
    // The first and last groups are added where no column mix lies between, so they stay unmixed.
    // For the others, `sBox` cancels the inverse substitution inside the D tables, which leaves
    // the inverse column mix alone.
    return i < 4 || i >= words.length - 4
      ? word
      : D0[sBox[word & 0xff]] ^
          D1[sBox[(word >>> 8) & 0xff]] ^
          D2[sBox[(word >>> 16) & 0xff]] ^
          D3[sBox[word >>> 24]];
  });
}

/**
 * Packs four bytes with the first one lowest, whatever the machine's own byte order. A fourth byte
 * of 0x80 or more makes the result negative, which the `>>>` shifts elsewhere allow for.
 */
function readWord(bytes: Uint8Array, at: number): number {
  return bytes[at] | (bytes[at + 1] << 8) | (bytes[at + 2] << 16) | (bytes[at + 3] << 24);
}

/**
 * Looks at how the machine stores the integer 1: its first byte in memory is 1 only where the
 * lowest byte comes first.
 */
const isLowestFirst = new Uint8Array(Int32Array.of(1).buffer)[0] === 1;

/** Calls `change` with the words of some bytes: in place where the machine packs them as we do, else with a copy. */
function changeWords(bytes: Uint8Array, change: (words: Int32Array) => void): void {
  // An Int32Array can't be laid over an offset that is no multiple of four; the constructor would
  // throw. Such views take the slower path below.
  if (isLowestFirst && bytes.byteOffset % 4 === 0) {
    change(new Int32Array(bytes.buffer, bytes.byteOffset, bytes.length / 4));
    return;
  }
  const words = new Int32Array(bytes.length / 4).map((_, i) => readWord(bytes, 4 * i));
  change(words);
  // Writes the words back bytewise, lowest byte first; storing into a byte array drops the higher
  // bits. Byte 6, for example, is words[1] shifted right by 16.
  for (let at = 0; at < bytes.length; at++) bytes[at] = words[at >> 2] >>> (8 * (at & 3));
}

/** The last round: one substituted byte of each word, without a column mix. */
function joinBytes(box: Uint8Array, a: number, b: number, c: number, d: number): number {
  // The callers pass the state words starting from a different one for each result word, and that
  // is what performs the row shift.
  return (
    box[a & 0xff] |
    (box[(b >>> 8) & 0xff] << 8) |
    (box[(c >>> 16) & 0xff] << 16) |
    (box[d >>> 24] << 24)
  );
}

/** AES in cipher-block-chaining mode, in one direction, on whole blocks. */
export class AesEngine {
  readonly #isEncryption: boolean;
  readonly #keys: Int32Array;
  /** The last ciphertext block, at first the initialisation vector. */
  readonly #chain = new Int32Array(4);

  constructor(isEncryption: boolean, key: Uint8Array, iv?: Uint8Array) {
    this.#isEncryption = isEncryption;
    // Decryption needs the same expanded key, so it is expanded forwards first and then
    // rearranged. Both results have the same length, from which the round loops tell the number of
    // rounds.
    this.#keys = isEncryption ? expandKey(key) : invertKey(expandKey(key));
    // Without a vector the chain keeps the zeros it was created with. A given one is copied into
    // words, so the caller's array isn't changed by the chaining.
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
    // The check comes before anything is written, so a refused call leaves output and chain as
    // they were. Empty input passes and changes nothing.
    if (input.length % BLOCK_SIZE !== 0) {
      throw new PdfArgumentError(`Not multiple of block: ${input.length}`);
    }
    // The rounds work in place, so the input is first brought into the output, which must be at
    // least as long. Bytes of the output beyond the input's length aren't touched.
    if (input !== output) output.set(input);
    const change = this.#isEncryption ? encryptChain : decryptChain;
    changeWords(output.subarray(0, input.length), (words) =>
      change(words, this.#keys, this.#chain),
    );
  }
}

// Both directions' rounds are written out, with the keys in variables and constant tables: loops over the rounds take a
// fifth longer, tables that are handed in twice as long. The rounds that only longer keys have come first.

// biome-ignore format: a line for each word of a round
function encryptChain(words: Int32Array, roundKeys: Int32Array, chain: Int32Array): void {
  // Round keys are aligned to the end of `keys`, so that the last round finds its key in k56 to
  // k59 for each key size. The start is 16 for 44 words, 8 for 52 and 0 for 60, and it also tells
  // below which rounds to skip.
  const first = keys.length - roundKeys.length;
  keys.set(roundKeys, first);
  // With a shorter key, the entries before `first` may be left over from another engine. They are
  // loaded all the same, but the rounds that would use them are skipped.
  const k4 = keys[4], k5 = keys[5], k6 = keys[6], k7 = keys[7];
  const k8 = keys[8], k9 = keys[9], k10 = keys[10], k11 = keys[11];
  const k12 = keys[12], k13 = keys[13], k14 = keys[14], k15 = keys[15];
  const k16 = keys[16], k17 = keys[17], k18 = keys[18], k19 = keys[19];
  const k20 = keys[20], k21 = keys[21], k22 = keys[22], k23 = keys[23];
  const k24 = keys[24], k25 = keys[25], k26 = keys[26], k27 = keys[27];
  const k28 = keys[28], k29 = keys[29], k30 = keys[30], k31 = keys[31];
  const k32 = keys[32], k33 = keys[33], k34 = keys[34], k35 = keys[35];
  const k36 = keys[36], k37 = keys[37], k38 = keys[38], k39 = keys[39];
  const k40 = keys[40], k41 = keys[41], k42 = keys[42], k43 = keys[43];
  const k44 = keys[44], k45 = keys[45], k46 = keys[46], k47 = keys[47];
  const k48 = keys[48], k49 = keys[49], k50 = keys[50], k51 = keys[51];
  const k52 = keys[52], k53 = keys[53], k54 = keys[54], k55 = keys[55];
  const k56 = keys[56], k57 = keys[57], k58 = keys[58], k59 = keys[59];
  // The initial key is read from `roundKeys` itself because its place in `keys` moves with the key
  // size.
  const x0 = roundKeys[0], x1 = roundKeys[1], x2 = roundKeys[2], x3 = roundKeys[3];
  let c0 = chain[0], c1 = chain[1], c2 = chain[2], c3 = chain[3];
  for (let at = 0; at < words.length; at += 4) {
    const w0 = words[at], w1 = words[at + 1], w2 = words[at + 2], w3 = words[at + 3];
    // Chaining and the initial key addition in one step: the plaintext is combined with the
    // previous ciphertext block before the first round.
    let s0 = w0 ^ c0 ^ x0, s1 = w1 ^ c1 ^ x1, s2 = w2 ^ c2 ^ x2, s3 = w3 ^ c3 ^ x3;
    let t0 = 0, t1 = 0, t2 = 0, t3 = 0;
    // Two rounds that only a 60-word schedule has, where `first` is 0.
    if (first < 8) {
      // Each new word takes its lowest byte from the word of its own number and the next ones from
      // the words that follow, which is the row shift. The rounds go from s to t and back, so a
      // skipped pair leaves the state in s, where the next pair expects it.
      t0 = E0[s0 & 0xff] ^ E1[(s1 >>> 8) & 0xff] ^ E2[(s2 >>> 16) & 0xff] ^ E3[s3 >>> 24] ^ k4;
      t1 = E0[s1 & 0xff] ^ E1[(s2 >>> 8) & 0xff] ^ E2[(s3 >>> 16) & 0xff] ^ E3[s0 >>> 24] ^ k5;
      t2 = E0[s2 & 0xff] ^ E1[(s3 >>> 8) & 0xff] ^ E2[(s0 >>> 16) & 0xff] ^ E3[s1 >>> 24] ^ k6;
      t3 = E0[s3 & 0xff] ^ E1[(s0 >>> 8) & 0xff] ^ E2[(s1 >>> 16) & 0xff] ^ E3[s2 >>> 24] ^ k7;
      s0 = E0[t0 & 0xff] ^ E1[(t1 >>> 8) & 0xff] ^ E2[(t2 >>> 16) & 0xff] ^ E3[t3 >>> 24] ^ k8;
      s1 = E0[t1 & 0xff] ^ E1[(t2 >>> 8) & 0xff] ^ E2[(t3 >>> 16) & 0xff] ^ E3[t0 >>> 24] ^ k9;
      s2 = E0[t2 & 0xff] ^ E1[(t3 >>> 8) & 0xff] ^ E2[(t0 >>> 16) & 0xff] ^ E3[t1 >>> 24] ^ k10;
      s3 = E0[t3 & 0xff] ^ E1[(t0 >>> 8) & 0xff] ^ E2[(t1 >>> 16) & 0xff] ^ E3[t2 >>> 24] ^ k11;
    }
    // Two more rounds, for 52 and 60 words. With 44 words `first` is 16, and work begins at k20,
    // directly after the initial key in entries 16 to 19.
    if (first < 16) {
      t0 = E0[s0 & 0xff] ^ E1[(s1 >>> 8) & 0xff] ^ E2[(s2 >>> 16) & 0xff] ^ E3[s3 >>> 24] ^ k12;
      t1 = E0[s1 & 0xff] ^ E1[(s2 >>> 8) & 0xff] ^ E2[(s3 >>> 16) & 0xff] ^ E3[s0 >>> 24] ^ k13;
      t2 = E0[s2 & 0xff] ^ E1[(s3 >>> 8) & 0xff] ^ E2[(s0 >>> 16) & 0xff] ^ E3[s1 >>> 24] ^ k14;
      t3 = E0[s3 & 0xff] ^ E1[(s0 >>> 8) & 0xff] ^ E2[(s1 >>> 16) & 0xff] ^ E3[s2 >>> 24] ^ k15;
      s0 = E0[t0 & 0xff] ^ E1[(t1 >>> 8) & 0xff] ^ E2[(t2 >>> 16) & 0xff] ^ E3[t3 >>> 24] ^ k16;
      s1 = E0[t1 & 0xff] ^ E1[(t2 >>> 8) & 0xff] ^ E2[(t3 >>> 16) & 0xff] ^ E3[t0 >>> 24] ^ k17;
      s2 = E0[t2 & 0xff] ^ E1[(t3 >>> 8) & 0xff] ^ E2[(t0 >>> 16) & 0xff] ^ E3[t1 >>> 24] ^ k18;
      s3 = E0[t3 & 0xff] ^ E1[(t0 >>> 8) & 0xff] ^ E2[(t1 >>> 16) & 0xff] ^ E3[t2 >>> 24] ^ k19;
    }
    t0 = E0[s0 & 0xff] ^ E1[(s1 >>> 8) & 0xff] ^ E2[(s2 >>> 16) & 0xff] ^ E3[s3 >>> 24] ^ k20;
    t1 = E0[s1 & 0xff] ^ E1[(s2 >>> 8) & 0xff] ^ E2[(s3 >>> 16) & 0xff] ^ E3[s0 >>> 24] ^ k21;
    t2 = E0[s2 & 0xff] ^ E1[(s3 >>> 8) & 0xff] ^ E2[(s0 >>> 16) & 0xff] ^ E3[s1 >>> 24] ^ k22;
    t3 = E0[s3 & 0xff] ^ E1[(s0 >>> 8) & 0xff] ^ E2[(s1 >>> 16) & 0xff] ^ E3[s2 >>> 24] ^ k23;
    s0 = E0[t0 & 0xff] ^ E1[(t1 >>> 8) & 0xff] ^ E2[(t2 >>> 16) & 0xff] ^ E3[t3 >>> 24] ^ k24;
    s1 = E0[t1 & 0xff] ^ E1[(t2 >>> 8) & 0xff] ^ E2[(t3 >>> 16) & 0xff] ^ E3[t0 >>> 24] ^ k25;
    s2 = E0[t2 & 0xff] ^ E1[(t3 >>> 8) & 0xff] ^ E2[(t0 >>> 16) & 0xff] ^ E3[t1 >>> 24] ^ k26;
    s3 = E0[t3 & 0xff] ^ E1[(t0 >>> 8) & 0xff] ^ E2[(t1 >>> 16) & 0xff] ^ E3[t2 >>> 24] ^ k27;
    t0 = E0[s0 & 0xff] ^ E1[(s1 >>> 8) & 0xff] ^ E2[(s2 >>> 16) & 0xff] ^ E3[s3 >>> 24] ^ k28;
    t1 = E0[s1 & 0xff] ^ E1[(s2 >>> 8) & 0xff] ^ E2[(s3 >>> 16) & 0xff] ^ E3[s0 >>> 24] ^ k29;
    t2 = E0[s2 & 0xff] ^ E1[(s3 >>> 8) & 0xff] ^ E2[(s0 >>> 16) & 0xff] ^ E3[s1 >>> 24] ^ k30;
    t3 = E0[s3 & 0xff] ^ E1[(s0 >>> 8) & 0xff] ^ E2[(s1 >>> 16) & 0xff] ^ E3[s2 >>> 24] ^ k31;
    s0 = E0[t0 & 0xff] ^ E1[(t1 >>> 8) & 0xff] ^ E2[(t2 >>> 16) & 0xff] ^ E3[t3 >>> 24] ^ k32;
    s1 = E0[t1 & 0xff] ^ E1[(t2 >>> 8) & 0xff] ^ E2[(t3 >>> 16) & 0xff] ^ E3[t0 >>> 24] ^ k33;
    s2 = E0[t2 & 0xff] ^ E1[(t3 >>> 8) & 0xff] ^ E2[(t0 >>> 16) & 0xff] ^ E3[t1 >>> 24] ^ k34;
    s3 = E0[t3 & 0xff] ^ E1[(t0 >>> 8) & 0xff] ^ E2[(t1 >>> 16) & 0xff] ^ E3[t2 >>> 24] ^ k35;
    t0 = E0[s0 & 0xff] ^ E1[(s1 >>> 8) & 0xff] ^ E2[(s2 >>> 16) & 0xff] ^ E3[s3 >>> 24] ^ k36;
    t1 = E0[s1 & 0xff] ^ E1[(s2 >>> 8) & 0xff] ^ E2[(s3 >>> 16) & 0xff] ^ E3[s0 >>> 24] ^ k37;
    t2 = E0[s2 & 0xff] ^ E1[(s3 >>> 8) & 0xff] ^ E2[(s0 >>> 16) & 0xff] ^ E3[s1 >>> 24] ^ k38;
    t3 = E0[s3 & 0xff] ^ E1[(s0 >>> 8) & 0xff] ^ E2[(s1 >>> 16) & 0xff] ^ E3[s2 >>> 24] ^ k39;
    s0 = E0[t0 & 0xff] ^ E1[(t1 >>> 8) & 0xff] ^ E2[(t2 >>> 16) & 0xff] ^ E3[t3 >>> 24] ^ k40;
    s1 = E0[t1 & 0xff] ^ E1[(t2 >>> 8) & 0xff] ^ E2[(t3 >>> 16) & 0xff] ^ E3[t0 >>> 24] ^ k41;
    s2 = E0[t2 & 0xff] ^ E1[(t3 >>> 8) & 0xff] ^ E2[(t0 >>> 16) & 0xff] ^ E3[t1 >>> 24] ^ k42;
    s3 = E0[t3 & 0xff] ^ E1[(t0 >>> 8) & 0xff] ^ E2[(t1 >>> 16) & 0xff] ^ E3[t2 >>> 24] ^ k43;
    t0 = E0[s0 & 0xff] ^ E1[(s1 >>> 8) & 0xff] ^ E2[(s2 >>> 16) & 0xff] ^ E3[s3 >>> 24] ^ k44;
    t1 = E0[s1 & 0xff] ^ E1[(s2 >>> 8) & 0xff] ^ E2[(s3 >>> 16) & 0xff] ^ E3[s0 >>> 24] ^ k45;
    t2 = E0[s2 & 0xff] ^ E1[(s3 >>> 8) & 0xff] ^ E2[(s0 >>> 16) & 0xff] ^ E3[s1 >>> 24] ^ k46;
    t3 = E0[s3 & 0xff] ^ E1[(s0 >>> 8) & 0xff] ^ E2[(s1 >>> 16) & 0xff] ^ E3[s2 >>> 24] ^ k47;
    s0 = E0[t0 & 0xff] ^ E1[(t1 >>> 8) & 0xff] ^ E2[(t2 >>> 16) & 0xff] ^ E3[t3 >>> 24] ^ k48;
    s1 = E0[t1 & 0xff] ^ E1[(t2 >>> 8) & 0xff] ^ E2[(t3 >>> 16) & 0xff] ^ E3[t0 >>> 24] ^ k49;
    s2 = E0[t2 & 0xff] ^ E1[(t3 >>> 8) & 0xff] ^ E2[(t0 >>> 16) & 0xff] ^ E3[t1 >>> 24] ^ k50;
    s3 = E0[t3 & 0xff] ^ E1[(t0 >>> 8) & 0xff] ^ E2[(t1 >>> 16) & 0xff] ^ E3[t2 >>> 24] ^ k51;
    t0 = E0[s0 & 0xff] ^ E1[(s1 >>> 8) & 0xff] ^ E2[(s2 >>> 16) & 0xff] ^ E3[s3 >>> 24] ^ k52;
    t1 = E0[s1 & 0xff] ^ E1[(s2 >>> 8) & 0xff] ^ E2[(s3 >>> 16) & 0xff] ^ E3[s0 >>> 24] ^ k53;
    t2 = E0[s2 & 0xff] ^ E1[(s3 >>> 8) & 0xff] ^ E2[(s0 >>> 16) & 0xff] ^ E3[s1 >>> 24] ^ k54;
    t3 = E0[s3 & 0xff] ^ E1[(s0 >>> 8) & 0xff] ^ E2[(s1 >>> 16) & 0xff] ^ E3[s2 >>> 24] ^ k55;
    // The state is in t after an odd number of table rounds. The results go both into the data and
    // into c0 to c3, as this ciphertext block is chained into the next one.
    words[at] = c0 = joinBytes(sBox, t0, t1, t2, t3) ^ k56;
    words[at + 1] = c1 = joinBytes(sBox, t1, t2, t3, t0) ^ k57;
    words[at + 2] = c2 = joinBytes(sBox, t2, t3, t0, t1) ^ k58;
    words[at + 3] = c3 = joinBytes(sBox, t3, t0, t1, t2) ^ k59;
  }
  // Keeps the last ciphertext block for the next call; if there were no words, these are the
  // values that were read at the start.
  chain[0] = c0;
  chain[1] = c1;
  chain[2] = c2;
  chain[3] = c3;
}

/** Takes the steps of encryption, on blocks whose second and fourth word are exchanged. */
// biome-ignore format: a line for each word of a round
function decryptChain(words: Int32Array, roundKeys: Int32Array, chain: Int32Array): void {
  // Overwrites the shared `keys` just as encryption does. Copying them on each call is what lets
  // engines with different keys take turns.
  const first = keys.length - roundKeys.length;
  keys.set(roundKeys, first);
  const k4 = keys[4], k5 = keys[5], k6 = keys[6], k7 = keys[7];
  const k8 = keys[8], k9 = keys[9], k10 = keys[10], k11 = keys[11];
  const k12 = keys[12], k13 = keys[13], k14 = keys[14], k15 = keys[15];
  const k16 = keys[16], k17 = keys[17], k18 = keys[18], k19 = keys[19];
  const k20 = keys[20], k21 = keys[21], k22 = keys[22], k23 = keys[23];
  const k24 = keys[24], k25 = keys[25], k26 = keys[26], k27 = keys[27];
  const k28 = keys[28], k29 = keys[29], k30 = keys[30], k31 = keys[31];
  const k32 = keys[32], k33 = keys[33], k34 = keys[34], k35 = keys[35];
  const k36 = keys[36], k37 = keys[37], k38 = keys[38], k39 = keys[39];
  const k40 = keys[40], k41 = keys[41], k42 = keys[42], k43 = keys[43];
  const k44 = keys[44], k45 = keys[45], k46 = keys[46], k47 = keys[47];
  const k48 = keys[48], k49 = keys[49], k50 = keys[50], k51 = keys[51];
  const k52 = keys[52], k53 = keys[53], k54 = keys[54], k55 = keys[55];
  const k56 = keys[56], k57 = keys[57], k58 = keys[58], k59 = keys[59];
  const x0 = roundKeys[0], x1 = roundKeys[1], x2 = roundKeys[2], x3 = roundKeys[3];
  let c0 = chain[0], c1 = chain[1], c2 = chain[2], c3 = chain[3];
  for (let at = 0; at < words.length; at += 4) {
    // The ciphertext has to be held in w0 to w3, since the plaintext overwrites it in place and
    // the next block still needs it for chaining.
    const w0 = words[at], w1 = words[at + 1], w2 = words[at + 2], w3 = words[at + 3];
    // Words 1 and 3 change places here, matching the order in `invertKey`. The inverse row shift
    // runs the other way round, and after the exchange it picks its bytes in the same pattern as
    // encryption. The chain isn't added yet; that follows the last round.
    let s0 = w0 ^ x0, s1 = w3 ^ x1, s2 = w2 ^ x2, s3 = w1 ^ x3;
    let t0 = 0, t1 = 0, t2 = 0, t3 = 0;
    // The same key-size tests as in encryption: this pair of rounds runs for 60 words only, the
    // next for 52 and 60.
    if (first < 8) {
      t0 = D0[s0 & 0xff] ^ D1[(s1 >>> 8) & 0xff] ^ D2[(s2 >>> 16) & 0xff] ^ D3[s3 >>> 24] ^ k4;
      t1 = D0[s1 & 0xff] ^ D1[(s2 >>> 8) & 0xff] ^ D2[(s3 >>> 16) & 0xff] ^ D3[s0 >>> 24] ^ k5;
      t2 = D0[s2 & 0xff] ^ D1[(s3 >>> 8) & 0xff] ^ D2[(s0 >>> 16) & 0xff] ^ D3[s1 >>> 24] ^ k6;
      t3 = D0[s3 & 0xff] ^ D1[(s0 >>> 8) & 0xff] ^ D2[(s1 >>> 16) & 0xff] ^ D3[s2 >>> 24] ^ k7;
      s0 = D0[t0 & 0xff] ^ D1[(t1 >>> 8) & 0xff] ^ D2[(t2 >>> 16) & 0xff] ^ D3[t3 >>> 24] ^ k8;
      s1 = D0[t1 & 0xff] ^ D1[(t2 >>> 8) & 0xff] ^ D2[(t3 >>> 16) & 0xff] ^ D3[t0 >>> 24] ^ k9;
      s2 = D0[t2 & 0xff] ^ D1[(t3 >>> 8) & 0xff] ^ D2[(t0 >>> 16) & 0xff] ^ D3[t1 >>> 24] ^ k10;
      s3 = D0[t3 & 0xff] ^ D1[(t0 >>> 8) & 0xff] ^ D2[(t1 >>> 16) & 0xff] ^ D3[t2 >>> 24] ^ k11;
    }
    if (first < 16) {
      t0 = D0[s0 & 0xff] ^ D1[(s1 >>> 8) & 0xff] ^ D2[(s2 >>> 16) & 0xff] ^ D3[s3 >>> 24] ^ k12;
      t1 = D0[s1 & 0xff] ^ D1[(s2 >>> 8) & 0xff] ^ D2[(s3 >>> 16) & 0xff] ^ D3[s0 >>> 24] ^ k13;
      t2 = D0[s2 & 0xff] ^ D1[(s3 >>> 8) & 0xff] ^ D2[(s0 >>> 16) & 0xff] ^ D3[s1 >>> 24] ^ k14;
      t3 = D0[s3 & 0xff] ^ D1[(s0 >>> 8) & 0xff] ^ D2[(s1 >>> 16) & 0xff] ^ D3[s2 >>> 24] ^ k15;
      s0 = D0[t0 & 0xff] ^ D1[(t1 >>> 8) & 0xff] ^ D2[(t2 >>> 16) & 0xff] ^ D3[t3 >>> 24] ^ k16;
      s1 = D0[t1 & 0xff] ^ D1[(t2 >>> 8) & 0xff] ^ D2[(t3 >>> 16) & 0xff] ^ D3[t0 >>> 24] ^ k17;
      s2 = D0[t2 & 0xff] ^ D1[(t3 >>> 8) & 0xff] ^ D2[(t0 >>> 16) & 0xff] ^ D3[t1 >>> 24] ^ k18;
      s3 = D0[t3 & 0xff] ^ D1[(t0 >>> 8) & 0xff] ^ D2[(t1 >>> 16) & 0xff] ^ D3[t2 >>> 24] ^ k19;
    }
    t0 = D0[s0 & 0xff] ^ D1[(s1 >>> 8) & 0xff] ^ D2[(s2 >>> 16) & 0xff] ^ D3[s3 >>> 24] ^ k20;
    t1 = D0[s1 & 0xff] ^ D1[(s2 >>> 8) & 0xff] ^ D2[(s3 >>> 16) & 0xff] ^ D3[s0 >>> 24] ^ k21;
    t2 = D0[s2 & 0xff] ^ D1[(s3 >>> 8) & 0xff] ^ D2[(s0 >>> 16) & 0xff] ^ D3[s1 >>> 24] ^ k22;
    t3 = D0[s3 & 0xff] ^ D1[(s0 >>> 8) & 0xff] ^ D2[(s1 >>> 16) & 0xff] ^ D3[s2 >>> 24] ^ k23;
    s0 = D0[t0 & 0xff] ^ D1[(t1 >>> 8) & 0xff] ^ D2[(t2 >>> 16) & 0xff] ^ D3[t3 >>> 24] ^ k24;
    s1 = D0[t1 & 0xff] ^ D1[(t2 >>> 8) & 0xff] ^ D2[(t3 >>> 16) & 0xff] ^ D3[t0 >>> 24] ^ k25;
    s2 = D0[t2 & 0xff] ^ D1[(t3 >>> 8) & 0xff] ^ D2[(t0 >>> 16) & 0xff] ^ D3[t1 >>> 24] ^ k26;
    s3 = D0[t3 & 0xff] ^ D1[(t0 >>> 8) & 0xff] ^ D2[(t1 >>> 16) & 0xff] ^ D3[t2 >>> 24] ^ k27;
    t0 = D0[s0 & 0xff] ^ D1[(s1 >>> 8) & 0xff] ^ D2[(s2 >>> 16) & 0xff] ^ D3[s3 >>> 24] ^ k28;
    t1 = D0[s1 & 0xff] ^ D1[(s2 >>> 8) & 0xff] ^ D2[(s3 >>> 16) & 0xff] ^ D3[s0 >>> 24] ^ k29;
    t2 = D0[s2 & 0xff] ^ D1[(s3 >>> 8) & 0xff] ^ D2[(s0 >>> 16) & 0xff] ^ D3[s1 >>> 24] ^ k30;
    t3 = D0[s3 & 0xff] ^ D1[(s0 >>> 8) & 0xff] ^ D2[(s1 >>> 16) & 0xff] ^ D3[s2 >>> 24] ^ k31;
    s0 = D0[t0 & 0xff] ^ D1[(t1 >>> 8) & 0xff] ^ D2[(t2 >>> 16) & 0xff] ^ D3[t3 >>> 24] ^ k32;
    s1 = D0[t1 & 0xff] ^ D1[(t2 >>> 8) & 0xff] ^ D2[(t3 >>> 16) & 0xff] ^ D3[t0 >>> 24] ^ k33;
    s2 = D0[t2 & 0xff] ^ D1[(t3 >>> 8) & 0xff] ^ D2[(t0 >>> 16) & 0xff] ^ D3[t1 >>> 24] ^ k34;
    s3 = D0[t3 & 0xff] ^ D1[(t0 >>> 8) & 0xff] ^ D2[(t1 >>> 16) & 0xff] ^ D3[t2 >>> 24] ^ k35;
    t0 = D0[s0 & 0xff] ^ D1[(s1 >>> 8) & 0xff] ^ D2[(s2 >>> 16) & 0xff] ^ D3[s3 >>> 24] ^ k36;
    t1 = D0[s1 & 0xff] ^ D1[(s2 >>> 8) & 0xff] ^ D2[(s3 >>> 16) & 0xff] ^ D3[s0 >>> 24] ^ k37;
    t2 = D0[s2 & 0xff] ^ D1[(s3 >>> 8) & 0xff] ^ D2[(s0 >>> 16) & 0xff] ^ D3[s1 >>> 24] ^ k38;
    t3 = D0[s3 & 0xff] ^ D1[(s0 >>> 8) & 0xff] ^ D2[(s1 >>> 16) & 0xff] ^ D3[s2 >>> 24] ^ k39;
    s0 = D0[t0 & 0xff] ^ D1[(t1 >>> 8) & 0xff] ^ D2[(t2 >>> 16) & 0xff] ^ D3[t3 >>> 24] ^ k40;
    s1 = D0[t1 & 0xff] ^ D1[(t2 >>> 8) & 0xff] ^ D2[(t3 >>> 16) & 0xff] ^ D3[t0 >>> 24] ^ k41;
    s2 = D0[t2 & 0xff] ^ D1[(t3 >>> 8) & 0xff] ^ D2[(t0 >>> 16) & 0xff] ^ D3[t1 >>> 24] ^ k42;
    s3 = D0[t3 & 0xff] ^ D1[(t0 >>> 8) & 0xff] ^ D2[(t1 >>> 16) & 0xff] ^ D3[t2 >>> 24] ^ k43;
    t0 = D0[s0 & 0xff] ^ D1[(s1 >>> 8) & 0xff] ^ D2[(s2 >>> 16) & 0xff] ^ D3[s3 >>> 24] ^ k44;
    t1 = D0[s1 & 0xff] ^ D1[(s2 >>> 8) & 0xff] ^ D2[(s3 >>> 16) & 0xff] ^ D3[s0 >>> 24] ^ k45;
    t2 = D0[s2 & 0xff] ^ D1[(s3 >>> 8) & 0xff] ^ D2[(s0 >>> 16) & 0xff] ^ D3[s1 >>> 24] ^ k46;
    t3 = D0[s3 & 0xff] ^ D1[(s0 >>> 8) & 0xff] ^ D2[(s1 >>> 16) & 0xff] ^ D3[s2 >>> 24] ^ k47;
    s0 = D0[t0 & 0xff] ^ D1[(t1 >>> 8) & 0xff] ^ D2[(t2 >>> 16) & 0xff] ^ D3[t3 >>> 24] ^ k48;
    s1 = D0[t1 & 0xff] ^ D1[(t2 >>> 8) & 0xff] ^ D2[(t3 >>> 16) & 0xff] ^ D3[t0 >>> 24] ^ k49;
    s2 = D0[t2 & 0xff] ^ D1[(t3 >>> 8) & 0xff] ^ D2[(t0 >>> 16) & 0xff] ^ D3[t1 >>> 24] ^ k50;
    s3 = D0[t3 & 0xff] ^ D1[(t0 >>> 8) & 0xff] ^ D2[(t1 >>> 16) & 0xff] ^ D3[t2 >>> 24] ^ k51;
    t0 = D0[s0 & 0xff] ^ D1[(s1 >>> 8) & 0xff] ^ D2[(s2 >>> 16) & 0xff] ^ D3[s3 >>> 24] ^ k52;
    t1 = D0[s1 & 0xff] ^ D1[(s2 >>> 8) & 0xff] ^ D2[(s3 >>> 16) & 0xff] ^ D3[s0 >>> 24] ^ k53;
    t2 = D0[s2 & 0xff] ^ D1[(s3 >>> 8) & 0xff] ^ D2[(s0 >>> 16) & 0xff] ^ D3[s1 >>> 24] ^ k54;
    t3 = D0[s3 & 0xff] ^ D1[(s0 >>> 8) & 0xff] ^ D2[(s1 >>> 16) & 0xff] ^ D3[s2 >>> 24] ^ k55;
    // The second and fourth results go to at + 3 and at + 1, which undoes the exchange. The chain
    // words were never exchanged, so c3 belongs to at + 3 and c1 to at + 1.
    words[at] = joinBytes(inverseSBox, t0, t1, t2, t3) ^ k56 ^ c0;
    words[at + 3] = joinBytes(inverseSBox, t1, t2, t3, t0) ^ k57 ^ c3;
    words[at + 2] = joinBytes(inverseSBox, t2, t3, t0, t1) ^ k58 ^ c2;
    words[at + 1] = joinBytes(inverseSBox, t3, t0, t1, t2) ^ k59 ^ c1;
    // The chain moves on to the ciphertext just read, not to the plaintext just written.
    c0 = w0;
    c1 = w1;
    c2 = w2;
    c3 = w3;
  }
  chain[0] = c0;
  chain[1] = c1;
  chain[2] = c2;
  chain[3] = c3;
}
