/**
 * Writes a CMap as text: a fixed head, then blocks of at most 100 ranges, then a fixed tail. A
 * range covers a single glyph, so 250 entries give blocks of 100, 100 and 50, and no entries give
 * no block.
 */
const entriesInBlock = 100;

/** The CMap by which readers turn glyphs back into text. The entries are glyph and code point, glyphs ascending. */
export function createToUnicodeMap(entries: readonly (readonly [number, number])[]): string {
  let map =
    "/CIDInit /ProcSet findresource begin\n12 dict begin\nbegincmap\r\n" +
    "/CIDSystemInfo << /Registry (Adobe)/Ordering (UCS)/Supplement 0>> def\n" +
    "/CMapName /Adobe-Identity-UCS def\n/CMapType 2 def\n" +
    "1 begincodespacerange\r\n<0000><FFFF>\r\nendcodespacerange\r\n";
  for (let start = 0; start < entries.length; start += entriesInBlock) {
    const block = entries.slice(start, start + entriesInBlock);
    map += `${block.length} beginbfrange\r\n`;
    for (const [glyph, code] of block) {
      const glyphCode = toHex(glyph);
      map += `<${glyphCode}><${glyphCode}><${toUtf16Hex(code)}>\n`;
    }
    map += "endbfrange\r\n";
  }
  return `${map}endcmap\nCMapName currentdict /CMap defineresource pop\nend end\r\n`;
}

/**
 * A code point above U+FFFF becomes a surrogate pair and so eight digits: 0x1F600 gives D83DDE00,
 * while 0x41 gives 0041.
 */
function toUtf16Hex(code: number): string {
  const text = String.fromCodePoint(code);
  let digits = "";
  for (let i = 0; i < text.length; i++) {
    digits += toHex(text.charCodeAt(i));
  }
  return digits;
}

function toHex(value: number): string {
  return value.toString(16).toUpperCase().padStart(4, "0");
}
