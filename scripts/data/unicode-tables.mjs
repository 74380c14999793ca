// Writes the tables for right-to-left text, taken from the Unicode Character Database
// (Debian's unicode-data has it in /usr/share/unicode):
//   node scripts/data/unicode-tables.mjs <folder with UnicodeData.txt>
import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";

const folder = process.argv[2];
const target = new URL("../../packages/engine/src/fonts/rtl/unicode-tables.ts", import.meta.url);

/**
 * Splits a file of the database into rows of fields. Comments from # on and empty lines go first,
 * so "0041 ; L # note" becomes "0041" and "L".
 */
function readFields(file) {
  return readFileSync(join(folder, file), "utf8")
    .split("\n")
    .map((line) => line.replace(/#.*/, "").trim())
    .filter((line) => line !== "")
    .map((line) => line.split(";").map((field) => field.trim()));
}

/** Code points "12", "12..34" and several of them, in order. */
function* codesOf(ranges) {
  for (const range of ranges.split(" ")) {
    // A single code has no second part and so ends where it begins: "12" gives 0x12 alone, and
    // "12..14" gives 0x12, 0x13 and 0x14.
    const [first, last = first] = range.split("..").map((code) => Number.parseInt(code, 16));
    for (let code = first; code <= last; code++) yield code;
  }
}

/**
 * Gives the escape as six characters of text, so that the written file stays plain ASCII: 0x28
 * becomes a backslash followed by u0028.
 */
const escaped = (code) => `\\u${code.toString(16).padStart(4, "0")}`;

// The classes are those of Unicode 4.0; later characters count as L. Where the database has
// changed its mind since, the earlier class stands here.
const lastVersion = 4.0;
const formerClasses = {
  ON: "ad 2044 2132 2800..28ff",
  AL: "600..603 6dd",
  NSM: "6de 1734 1929..192b 302e..302f",
  BN: "70f fff9..fffb",
  L: "17b4..17b5 1885..1886",
  WS: "180e 202f",
  ET: "207a..207b 208a..208b 2212 fb29 fe62..fe63 ff0b ff0d",
  EN: "2460..2487 24ea",
  ES: "ff0f",
};

/**
 * The file tells in which version each character came, as in "3.2", which compares as a number
 * with the limit.
 */
function charactersUpTo(version) {
  const found = new Set();
  for (const [range, age] of readFields("DerivedAge.txt")) {
    if (Number(age) <= version) for (const code of codesOf(range)) found.add(code);
  }
  return found;
}

/**
 * Gives each code up to U+FFFF a class and then packs equal neighbours into one word: U+0000 to
 * U+0008 are BN and U+0009 is S, so the list starts with BN9 and S1. The lengths add up to 65536,
 * and a reader has to count from the start to find a character.
 */
function bidiRuns() {
  const characters = charactersUpTo(lastVersion);
  // Noncharacters such as U+FDD0 have an age as well, but their category is Cn. Taking them out
  // leaves them with the class L.
  for (const [range, category] of readFields("extracted/DerivedGeneralCategory.txt")) {
    if (category === "Cn") for (const code of codesOf(range)) characters.delete(code);
  }
  const classes = new Array(0x10000).fill("L");
  for (const [range, name] of readFields("extracted/DerivedBidiClass.txt")) {
    for (const code of codesOf(range))
      if (code <= 0xffff && characters.has(code)) classes[code] = name;
  }
  // Must follow the loop over the database, whose classes it overwrites. It doesn't ask for a
  // character's age.
  for (const [name, ranges] of Object.entries(formerClasses)) {
    for (const code of codesOf(ranges)) classes[code] = name;
  }
  const runs = [];
  for (let start = 0, end = 0; start < classes.length; start = end) {
    // Stops at the end of the array too, because the undefined found there equals no class.
    while (classes[end] === classes[start]) end++;
    runs.push(`${classes[start]}${end - start}`);
  }
  return runs;
}

// Signs that stay as they are although the database pairs them.
const unpaired = new Set(
  codesOf(
    "f3a..f3d 169b..169c 221f..2222 2224 2245 224c 22b8 27dc 299b 29a0 29a3..29a5 29a8..29af " +
      "29e8..29e9 2a7b..2a7c 2a85..2a8a 2a8d..2a90 2a9d..2aa0 2ab1..2ab2 2ab5..2aba 2ac7..2acc " +
      "2aee fe59..fe5e fe64..fe65",
  ),
);

/**
 * The database has each pair in both directions, 0028 with 0029 and 0029 with 0028. Only the one
 * with the lower code first is kept, so a reader has to look for a character on both sides of a
 * pair.
 */
function mirroringPairs() {
  const characters = charactersUpTo(lastVersion);
  const isPaired = (code) => characters.has(code) && !unpaired.has(code);
  const pairs = readFields("BidiMirroring.txt").map((pair) =>
    pair.map((code) => Number.parseInt(code, 16)),
  );
  const partners = new Map(pairs);
  return pairs
    .filter(([code, mirror]) => {
      // Checked before the pair is filtered, so it covers later and excluded characters as well.
      // Keeping one direction would lose information if the other weren't its exact reverse.
      if (partners.get(mirror) !== code) throw new Error(`${escaped(code)} is paired one way only`);
      return code < mirror && isPaired(code) && isPaired(mirror);
    })
    .map((pair) => pair.map(escaped).join(""));
}

/**
 * Turns the database's presentation forms round, from form to letter into letter to forms. U+FE90
 * is "<final> 0628", so it goes to the second place in the row of U+0628, after the isolated
 * U+FE8F.
 */
function arabicForms() {
  const shapes = ["<isolated>", "<final>", "<initial>", "<medial>"];
  // The tatweel has no forms of its own: it joins on both sides and never changes.
  const rows = new Map([[0x640, [0x640, 0x640, 0x640, 0x640]]]);
  for (const [code, , , , , decomposition] of readFields("UnicodeData.txt")) {
    const [shape, letter, ...others] = decomposition.split(" ");
    const place = shapes.indexOf(shape);
    // Drops decompositions that aren't one of the four shapes and ligatures, which name more than
    // one letter.
    if (place < 0 || others.length > 0 || letter === "0677") continue;
    const key = Number.parseInt(letter, 16);
    if (!rows.has(key)) rows.set(key, []);
    // The place fixes the order, whatever the order in the file. A letter that joins on one side
    // only, such as alef, has just an isolated and a final form, and its row ends there.
    rows.get(key)[place] = Number.parseInt(code, 16);
  }
  return [...rows]
    .sort(([a], [b]) => a - b)
    .map(([letter, forms]) => [letter, ...forms].map(escaped).join(""));
}

/**
 * Fills lines up to 94 characters without ever cutting an item in two. The separator follows the
 * last item of a line as well, so joining the lines again keeps the items apart.
 */
function lines(items, separator) {
  const width = 94;
  const result = [""];
  for (const item of items) {
    if (result.at(-1).length + item.length + separator.length > width) result.push("");
    result[result.length - 1] += item + separator;
  }
  return result.map((line) => `  "${line}",\n`).join("");
}

// The text with all three tables is built before the call, so an error in any of them leaves the
// old file untouched.
writeFileSync(
  target,
  `// Written by scripts/data/unicode-tables.mjs.

/** The Bidi classes of U+0000 to U+FFFF, each with the number of characters in a row that have it. */
export const bidiRuns = [
${lines(bidiRuns(), " ")}].join("");

/** Two characters at a time that are each other's mirror image. */
export const mirroringPairs = [
${lines(mirroringPairs(), "")}].join("");

/** Arabic letters, each followed by its isolated, final, initial and medial form as far as it has them. */
export const arabicForms = [
${arabicForms()
  .map((row) => `  "${row}",\n`)
  .join("")}];
`,
);
