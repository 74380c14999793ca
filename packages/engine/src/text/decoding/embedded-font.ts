import { latin1Text } from "../../bytes.ts";
import { TtfReader } from "../../fonts/truetype/ttf-reader.ts";
import { type PdfDictionary, PdfStream } from "../../primitives/index.ts";

/** The names of the glyphs that a Type 1 font program gives to codes. They stand in its part in clear text. */
export function readProgramEncoding(font: PdfDictionary): Map<number, string> {
  const names = new Map<number, string>();
  const program = font.getDictionary("FontDescriptor")?.resolve("FontFile");
  if (!(program instanceof PdfStream)) return names;
  const text = latin1Text(program.getDecompressedData().subarray(0, maxHeaderBytes));
  for (const [, code, name] of text.matchAll(/\bdup\s+(\d{1,3})\s*\/([^\s/]+)\s+put\b/g)) {
    names.set(Number(code), name);
  }
  return names;
}

const maxHeaderBytes = 0x8000;

/** The characters by glyph of an embedded TrueType font. */
export function readGlyphCharacters(font: PdfDictionary): Map<number, string> {
  const characters = new Map<number, string>();
  const program = font.getDictionary("FontDescriptor")?.resolve("FontFile2");
  if (!(program instanceof PdfStream)) return characters;
  try {
    const reader = new TtfReader(program.getDecompressedData());
    for (let code = 0x20; code < 0xfffe; code++) {
      if (!reader.hasCharacter(code)) continue;
      const glyph = reader.getGlyph(code);
      if (!characters.has(glyph)) characters.set(glyph, String.fromCharCode(code));
    }
  } catch {
    // A font that can't be read says nothing of its characters.
  }
  return characters;
}
