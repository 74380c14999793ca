import { Buffer, isUtf8 } from "node:buffer";
import type { Dirent } from "node:fs";
import { readdir, realpath } from "node:fs/promises";
import { splitStrays } from "./stray-bytes.ts";

/** A path as the system's functions take it. Each call of one says so. */
export function onDisk(path: string): string | Buffer {
  const parts = splitStrays(path);
  return parts.length === 1 ? path : Buffer.concat(parts.map((part) => Buffer.from(part)));
}

/** Follows every link in a path. */
export async function findReal(path: string): Promise<string> {
  return toText(await realpath(onDisk(path), "buffer"));
}

/** Lists a folder. Reading names as bytes takes long, so that is left to folders with odd ones. */
export async function readFolder(path: string): Promise<Dirent[]> {
  const entries = await readdir(onDisk(path), { withFileTypes: true });
  if (!entries.some(({ name }) => odd.test(name))) return entries;
  const exact = await readdir(onDisk(path), { withFileTypes: true, encoding: "buffer" });
  return exact.map((entry) => Object.assign(entry as Dirent<never>, { name: toText(entry.name) }));
}

/** These may hide a stray byte, or look like one. */
const odd = /[\ufffd\uf780-\uf7ff]/;

function toText(bytes: Buffer): string {
  const text = bytes.toString();
  if (!odd.test(text)) return text;
  let result = "";
  for (let start = 0; start < bytes.length; ) {
    const ends = [1, 2, 3, 4].map((length) => start + length);
    const end = ends.find((end) => end <= bytes.length && isUtf8(bytes.subarray(start, end)));
    const character = bytes.toString("utf8", start, end ?? start);
    if (character && splitStrays(character).length === 1) {
      result += character;
      start = end!;
    } else {
      result += String.fromCharCode(0xf700 + bytes[start++]);
    }
  }
  return result;
}
