// ISO 32000-2, 9.7: composite fonts.

import { bigEndianNumber } from "../../bytes.ts";
import { PdfDictionary, PdfStream } from "../../primitives/index.ts";
import { readCidCodes } from "./cid-codes.ts";
import { readCidMetrics } from "./cid-metrics.ts";
import { findCjkCollection } from "./cjk-collection.ts";
import { glyphCharacters } from "./embedded-font.ts";
import type { FontCodes } from "./font-structure.ts";

/** A font for large alphabets, whose codes lead to glyphs by a CMap. */
export function readCidFont(font: PdfDictionary): FontCodes {
  const descendant = font.getArray("DescendantFonts")?.resolve(0);
  const cidFont = descendant instanceof PdfDictionary ? descendant : new PdfDictionary();
  const ordering = cidFont.getDictionary("CIDSystemInfo")?.getString("Ordering")?.value;
  const collection = findCjkCollection(ordering);
  const codes = readCidCodes(font, collection);
  let characters: ((glyph: number) => string) | undefined;
  return {
    isVertical: codes.isVertical,
    scale: 1,
    codeLength: codes.codeLength,
    text(code) {
      const known = codes.text(code);
      if (known !== undefined) return known;
      characters ??= collection
        ? (place) => collection.characters.get(place) ?? ""
        : readCharacters(cidFont);
      return characters(codes.glyph(code));
    },
    ...readCidMetrics(cidFont, codes),
  };
}

/** Where the usual TrueType fonts have their glyphs for ASCII and for Hebrew: first, last, and what leads to the character. */
const usualGlyphs = [
  [0x03, 0x61, 29],
  [0x99, 0xb3, 1335],
  [0x2a0, 0x2ba, 816],
];

/** What the glyphs of a font are, where no CMap says it. */
function readCharacters(cidFont: PdfDictionary): (glyph: number) => string {
  if (cidFont.getName("Subtype") === "CIDFontType0") return () => "";
  const places = cidFont.resolve("CIDToGIDMap");
  const map = places instanceof PdfStream ? places.getReadableData() : undefined;
  const program = cidFont.getDictionary("FontDescriptor")?.resolve("FontFile2");
  const characters = program instanceof PdfStream ? glyphCharacters.of(program) : undefined;
  return (glyph) => {
    const place = map ? bigEndianNumber(map.subarray(2 * glyph, 2 * glyph + 2)) : glyph;
    const usual = usualGlyphs.find(([first, last]) => glyph >= first && glyph <= last);
    return characters?.get(place) ?? (usual ? String.fromCharCode(glyph + usual[2]) : "");
  };
}
