import { randomBytes } from "../random.ts";
import { AesEngine } from "./aes-engine.ts";

const BLOCK_SIZE = 16;

/** The value of an encrypted string or stream: a random vector, then the padded data. */
export function aesEncrypt(data: Uint8Array, key: Uint8Array): Uint8Array {
  const padding = BLOCK_SIZE - (data.length % BLOCK_SIZE);
  const result = new Uint8Array(BLOCK_SIZE + data.length + padding);
  const iv = randomBytes(BLOCK_SIZE);
  result.set(iv);
  result.set(data, BLOCK_SIZE);
  result.fill(padding, BLOCK_SIZE + data.length);
  const blocks = result.subarray(BLOCK_SIZE);
  new AesEngine(true, key, iv).process(blocks, blocks);
  return result;
}

/**
 * The data of an encrypted string or stream. Damaged values give what can be had: an incomplete
 * last block is dropped, and a padding that is none stays.
 */
export function aesDecrypt(data: Uint8Array, key: Uint8Array): Uint8Array {
  if (data.length <= BLOCK_SIZE) {
    return data.slice();
  }
  const cut = data.length % BLOCK_SIZE;
  const blocks = data.subarray(BLOCK_SIZE, data.length - cut);
  const result = new Uint8Array(blocks.length);
  new AesEngine(false, key, data.subarray(0, BLOCK_SIZE)).process(blocks, result);
  return cut ? result : withoutPadding(result);
}

function withoutPadding(data: Uint8Array): Uint8Array {
  const padding = data[data.length - 1];
  const start = data.length - padding;
  const isPadded =
    padding >= 1 && padding <= BLOCK_SIZE && data.subarray(start).every((byte) => byte === padding);
  return isPadded ? data.subarray(0, start) : data;
}
