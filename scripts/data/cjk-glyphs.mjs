// Writes where the glyphs of Adobe's collections for Chinese, Japanese and Korean stand in older encodings, taken from
// the published CMaps (Debian's poppler-data has them in /usr/share/poppler/cMap):
//   node scripts/data/cjk-glyphs.mjs <folder with Adobe-Japan1 and the others>
import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";

const folder = process.argv[2];
const target = new URL("../../packages/engine/src/text/decoding/cjk-ranges.ts", import.meta.url);

/** The encodings with the fewest ranges that have what is written today. */
const maps = { Japan1: "90ms-RKSJ", GB1: "GB-EUC", CNS1: "ETen-B5", Korea1: "KSCms-UHC" };

/** Those of the letters as they stand in a line, and then those that look otherwise in a column. */
function ranges(collection, map) {
  const read = (name) => readFileSync(join(folder, `Adobe-${collection}`, name), "latin1");
  const text = read(`${map}-H`) + read(`${map}-V`);
  const words = [];
  let next = 0;
  for (const [, first, last, glyph] of text.matchAll(/^<(\w+)>\s*<(\w+)>\s*(\d+)/gm)) {
    if (first === "00") continue;
    const count = Number.parseInt(last, 16) - Number.parseInt(first, 16) + 1;
    const place = Number(glyph) === next ? "" : `=${glyph}`;
    words.push(`${first}${count > 1 ? `+${count}` : ""}${place}`);
    next = Number(glyph) + count;
  }
  return words;
}

const lines = (words) => `${words.join(" ")} `.replace(/(.{1,90}) /g, '    "$1 ",\n');

const tables = Object.entries(maps).map(
  ([collection, map]) => `  ${collection}: [\n${lines(ranges(collection, map))}  ].join(""),\n`,
);
writeFileSync(
  target,
  `// Written by scripts/data/cjk-glyphs.mjs.

/** Ranges of codes: the first one, how many they are, and the number of the first glyph unless it is the next one. */
export const cjkRanges = {
${tables.join("")}};
`,
);
