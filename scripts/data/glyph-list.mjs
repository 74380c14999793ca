// Writes the tables that turn glyph names and codes of simple fonts into text, taken from the Adobe
// Glyph List and the metrics files of the standard fonts (Debian's python3-fonttools has the list in
// fontTools/agl.py, python-matplotlib-data the metrics in mpl-data/fonts/pdfcorefonts):
//   node scripts/data/glyph-list.mjs <file with the list> <folder with the .afm files>
import { readFileSync, writeFileSync } from "node:fs";
import { readMetrics } from "./read-metrics.mjs";

const [, , listFile, folder] = process.argv;
const target = new URL("../../packages/engine/src/text/decoding/glyph-list.ts", import.meta.url);

const codes = new Map();
for (const [, name, code] of readFileSync(listFile, "utf8").matchAll(/^(\w+);([0-9A-F]{4})$/gm)) {
  if (!codes.has(name)) codes.set(name, Number.parseInt(code, 16));
}

/** Names in the order of their characters, with the character's code wherever it isn't the next one. */
function glyphNames() {
  const words = [];
  let next = 0;
  for (const [name, code] of [...codes].sort((a, b) => a[1] - b[1])) {
    if (code !== next) words.push(code.toString(16).toUpperCase().padStart(4, "0"));
    words.push(name);
    next = code + 1;
  }
  return words;
}

/** The characters of a font's own encoding from code 32 on; a blank stands for a code without a glyph. */
function characters(font) {
  const result = new Array(224).fill(" ");
  for (const { code, name } of readMetrics(folder, font)) {
    if (code >= 0) result[code - 32] = String.fromCharCode(codes.get(name));
  }
  return result.join("");
}

const lines = (words) => `${words.join(" ")} `.replace(/(.{1,93}) /g, '  "$1 ",\n');

const escaped = (text) =>
  JSON.stringify(text).replace(
    /[^ -~]/g,
    (character) => `\\u${character.charCodeAt(0).toString(16).padStart(4, "0")}`,
  );

const strings = (text) =>
  text
    .match(/.{1,16}/gsu)
    .map((part) => `  ${escaped(part)},\n`)
    .join("");

writeFileSync(
  target,
  `// Written by scripts/data/glyph-list.mjs.

/** Glyph names in the order of their characters; a number is the code of the character that comes next. */
export const glyphNames = [
${lines(glyphNames())}].join("");

/** The characters of Adobe's StandardEncoding from code 32 on. */
export const standardCharacters = [
${strings(characters("Helvetica"))}].join("");

/** Those of the Symbol font. */
export const symbolCharacters = [
${strings(characters("Symbol"))}].join("");
`,
);
