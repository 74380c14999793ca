import { toPlainText } from "@paperlon/engine";
import { readable } from "@paperlon/platform";

/** Whether a name holds a character that file systems refuse. */
export function hasSpecialCharacter(text: string): boolean {
  return /[\\/:*?"<>|]/.test(text.trim());
}

/**
 * Whether a file is no document, by its name: Word says in such a file that it has the one beside it
 * open, and a Mac keeps notes on that in another.
 */
export function isNote(name: string): boolean {
  return /^(~\$|\._)/.test(name);
}

/** In bytes. File systems take 255 of them, with the extension and a number where it is taken. */
const longestName = 240;

/** Whether a name without its extension is longer than file systems take. */
export function isTooLong(name: string): boolean {
  return new TextEncoder().encode(name).length > longestName;
}

/** The last part of a path, as people read it. */
export function baseName(path: string): string {
  return readable(path.slice(path.lastIndexOf("/") + 1));
}

/** Has a name read in its own direction, wherever it stands in a text. */
export function isolate(name: string): string {
  return `\u2068${name}\u2069`;
}

/** So long is a name without its middle, and shorter ones stay whole. */
const longestTitle = 18;

/** A file's name with its extension, and without its middle where it is long. */
export function shortenFileName(name: string): string {
  const dot = name.lastIndexOf(".");
  const end = dot < 0 ? name.length : dot;
  const letters = Array.from(
    new Intl.Segmenter().segment(name.slice(0, end)),
    ({ segment }) => segment,
  );
  if (letters.length <= longestTitle) return name;
  return `${letters.slice(0, 12).join("")}...${letters.slice(-3).join("")}${name.slice(end)}`;
}

/**
 * Tells which names or paths hold the text that the user searches. Spaces around it don't count:
 * phones put one behind each word that they complete.
 */
export function searchFor(query: string): (path: string) => boolean {
  const text = toPlainText(query.trim());
  return (path) => toPlainText(readable(path)).includes(text);
}
