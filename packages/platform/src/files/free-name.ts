import { Buffer } from "node:buffer";
import { closeSync, linkSync, openSync, readdirSync, renameSync, rmSync } from "node:fs";
import { basename, dirname, join, parse } from "node:path";
import { onDisk } from "./disk-paths.ts";

/** What file systems take, in bytes. */
const longestName = 255;

/** A name that was numbered before. Longer numbers are years and the like. */
const numbered = /^(.+) \(([1-9]\d?)\)$/s;

/**
 * Gives a new file the wanted name, with " (1)" or a later number behind it where that is taken. It
 * may keep its old one too. A name that ends in such a number is counted on.
 */
export function takeFreeName(file: string, wanted: string): string {
  const { dir, name, ext } = parse(wanted);
  const [, start = name, last = 0] = numbered.exec(name) ?? [];
  let path = wanted;
  for (let number = Number(last) + 1; ; number++) {
    try {
      nameFile(file, path);
      return path;
    } catch (error) {
      if (!isTaken(error)) throw error;
    }
    const end = ` (${number})${ext}`;
    path = join(dir, `${shorten(start, longestName - Buffer.byteLength(end))}${end}`);
  }
}

/** Leaves out the last characters of what takes more bytes. */
function shorten(text: string, length: number): string {
  const characters = [...text];
  while (Buffer.byteLength(characters.join("")) > length && characters.length > 1) characters.pop();
  return characters.join("");
}

function nameFile(file: string, path: string): void {
  try {
    linkSync(onDisk(file), onDisk(path));
  } catch (error) {
    if (isTaken(error)) throw error;
    // Not every file system has links. They are better: they never leave an empty file.
    renameFile(file, path);
  }
}

/** Renames without ever replacing a file. */
export function renameFile(from: string, to: string): void {
  const isClaimed = claimName(from, to);
  try {
    renameSync(onDisk(from), onDisk(to));
  } catch (error) {
    if (isClaimed) rmSync(onDisk(to));
    throw error;
  }
}

/** Makes an empty file for a rename to replace: on its own, a rename replaces any file. */
function claimName(from: string, to: string): boolean {
  try {
    closeSync(openSync(onDisk(to), "wx"));
    return true;
  } catch (error) {
    if (isTaken(error) && isOtherSpelling(from, to)) return false;
    throw error;
  }
}

/** Where capitals don't count, a file stands in the way of its own new name, which no entry has exactly. */
function isOtherSpelling(from: string, to: string): boolean {
  const [plainFrom, plainTo] = [from, to].map((path) => path.normalize().toLowerCase());
  if (plainFrom !== plainTo) return false;
  const name = Buffer.from(onDisk(basename(to)));
  return !readdirSync(onDisk(dirname(to)), "buffer").some((entry) => name.equals(entry));
}

function isTaken(error: unknown): boolean {
  return (error as NodeJS.ErrnoException).code === "EEXIST";
}
