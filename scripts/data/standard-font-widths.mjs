// Writes the widths of the fourteen standard fonts, taken from their published metrics files
// (Debian's python-matplotlib-data has them in mpl-data/fonts/pdfcorefonts):
//   node scripts/data/standard-font-widths.mjs <folder with the .afm files>
import { writeFileSync } from "node:fs";
import { readMetrics } from "./read-metrics.mjs";

/**
 * A relative folder counts from where the command is run, but the target below counts from this
 * script, so the output lands in the same place from anywhere.
 */
const folder = process.argv[2];
const target = new URL("../../packages/engine/src/fonts/standard-font-widths.ts", import.meta.url);

// The glyphs of WinAnsiEncoding from code 32 on; "-" stands for a code without a glyph of its own.
const winAnsi = `
space exclam quotedbl numbersign dollar percent ampersand quotesingle parenleft parenright
asterisk plus comma hyphen period slash
zero one two three four five six seven eight nine colon semicolon less equal greater question
at A B C D E F G H I J K L M N O P Q R S T U V W X Y Z
bracketleft backslash bracketright asciicircum underscore
grave a b c d e f g h i j k l m n o p q r s t u v w x y z braceleft bar braceright asciitilde -
Euro - quotesinglbase florin quotedblbase ellipsis dagger daggerdbl
circumflex perthousand Scaron guilsinglleft OE - Zcaron -
- quoteleft quoteright quotedblleft quotedblright bullet endash emdash
tilde trademark scaron guilsinglright oe - zcaron Ydieresis
- exclamdown cent sterling currency yen brokenbar section
dieresis copyright ordfeminine guillemotleft logicalnot - registered macron
degree plusminus twosuperior threesuperior acute mu paragraph periodcentered
cedilla onesuperior ordmasculine guillemotright onequarter onehalf threequarters questiondown
Agrave Aacute Acircumflex Atilde Adieresis Aring AE Ccedilla
Egrave Eacute Ecircumflex Edieresis Igrave Iacute Icircumflex Idieresis
Eth Ntilde Ograve Oacute Ocircumflex Otilde Odieresis multiply
Oslash Ugrave Uacute Ucircumflex Udieresis Yacute Thorn germandbls
agrave aacute acircumflex atilde adieresis aring ae ccedilla
egrave eacute ecircumflex edieresis igrave iacute icircumflex idieresis
eth ntilde ograve oacute ocircumflex otilde odieresis divide
oslash ugrave uacute ucircumflex udieresis yacute thorn ydieresis`
  .trim()
  .split(/\s+/);

/**
 * Looks widths up by glyph name, so the font file's own codes don't matter. The place in the
 * result gives the code: index 1 is exclam, code 33, and index 96 is Euro, code 128.
 */
function winAnsiWidths(font) {
  const widths = new Map(readMetrics(folder, font).map(({ name, width }) => [name, width]));
  return winAnsi.map((name) => {
    // Has to come before the lookup, as no glyph is named "-" and the next line would throw.
    if (name === "-") return 0;
    if (!widths.has(name)) throw new Error(`${font} has no glyph "${name}"`);
    return widths.get(name);
  });
}

/** In the font's own encoding; 0 where it has no glyph. */
function ownWidths(font) {
  // Glyphs without a code all share the key -1 and overwrite one another. That does no harm, as
  // the lookup starts at 32; the list of names serves only for its length here.
  const widths = new Map(readMetrics(folder, font).map(({ code, width }) => [code, width]));
  return winAnsi.map((_, index) => widths.get(32 + index) ?? 0);
}

/**
 * All lists are made before anything is written, so a missing metrics file or glyph leaves the old
 * output as it was. Courier needs no file, since each of its glyphs is 600 wide; codes without a
 * glyph get 600 there, too. The keys become the exported names: helveticaBold turns into
 * helveticaBoldWidths.
 */
const lists = {
  helvetica: winAnsiWidths("Helvetica"),
  helveticaBold: winAnsiWidths("Helvetica-Bold"),
  timesRoman: winAnsiWidths("Times-Roman"),
  timesBold: winAnsiWidths("Times-Bold"),
  timesItalic: winAnsiWidths("Times-Italic"),
  timesBoldItalic: winAnsiWidths("Times-BoldItalic"),
  courier: winAnsi.map(() => 600),
  symbol: ownWidths("Symbol"),
  zapfDingbats: ownWidths("ZapfDingbats"),
};

const tables = Object.entries(lists).map(([name, widths]) => {
  // Breaks the list after a comma, at 98 characters or fewer plus the indent. The comma and blank
  // added at the end let the last number match like the others.
  const lines = `${widths.join(", ")}, `.replace(/(.{1,97},) /g, "  $1\n");
  return `export const ${name}Widths = new Int16Array([\n${lines}]);\n`;
});
writeFileSync(
  target,
  `// Written by scripts/data/standard-font-widths.mjs: thousandths of the size, from code 32 on.

${tables.join("\n")}`,
);
