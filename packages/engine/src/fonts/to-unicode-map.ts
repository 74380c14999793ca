// ISO 32000-2, 9.10.3: ToUnicode CMaps.

import { encodeBigEndian } from "../bytes.ts";

/**
 * A CMap allows at most 100 entries in one block, so 250 entries are written as blocks of 100, 100
 * and 50.
 */
const entriesInBlock = 100;

/** The CMap by which readers turn a font's codes back into text. The entries are code and text, codes ascending. */
export function createToUnicodeMap(
  entries: readonly (readonly [code: number, text: string])[],
  bytesInCode: 1 | 2 = 2,
): string {
  // Two digits for each byte: code 65 becomes <0041> with two bytes and <41> with one. Padding
  // never shortens, so codes must fit `bytesInCode`.
  const toCode = (code: number) => `<${toHex(code, 2 * bytesInCode)}>`;
  let map =
    "/CIDInit /ProcSet findresource begin\n12 dict begin\nbegincmap\r\n" +
    "/CIDSystemInfo << /Registry (Adobe)/Ordering (UCS)/Supplement 0>> def\n" +
    "/CMapName /Adobe-Identity-UCS def\n/CMapType 2 def\n" +
    `1 begincodespacerange\r\n${toCode(0)}${toCode(256 ** bytesInCode - 1)}\r\nendcodespacerange\r\n`;
  for (let start = 0; start < entries.length; start += entriesInBlock) {
    const block = entries.slice(start, start + entriesInBlock);
    map += `${block.length} beginbfrange\r\n`;
    for (const [code, text] of block) {
      const characters = Array.from(encodeBigEndian(text), (byte) => toHex(byte, 2)).join("");
      // Each range starts and ends at the same code, so gaps between codes do no harm, and one
      // code can stand for several characters.
      map += `${toCode(code)}${toCode(code)}<${characters}>\n`;
    }
    map += "endbfrange\r\n";
  }
  return `${map}endcmap\nCMapName currentdict /CMap defineresource pop\nend end\r\n`;
}

function toHex(value: number, digits: number): string {
  return value.toString(16).toUpperCase().padStart(digits, "0");
}
