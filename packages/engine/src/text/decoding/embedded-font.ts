// ISO 32000-2, 9.9: embedded font programs.

import { latin1Text } from "../../bytes.ts";
import { TtfReader } from "../../fonts/truetype/ttf-reader.ts";
import { type PdfStream, StreamFacts } from "../../primitives/index.ts";
import { readCffEncoding } from "./cff-encoding.ts";
import { glyphText } from "./glyph-text.ts";

/** The text that a font program for single-byte codes has for them. */
export const programEncodings = new StreamFacts(readProgramEncoding);

/** The characters by glyph of a TrueType font program. */
export const glyphCharacters = new StreamFacts(readGlyphCharacters);

/** In a Type 1 program the encoding stands in its first part, which is plain text. */
const maxHeaderBytes = 0x8000;

function readProgramEncoding(program: PdfStream): Map<number, string> {
  const data = program.getReadableData();
  // The Compact Font Format begins with its version, a Type 1 program with a comment.
  if (data[0] === 1) {
    try {
      return readCffEncoding(data);
    } catch {
      return new Map();
    }
  }
  const texts = new Map<number, string>();
  const header = latin1Text(data.subarray(0, maxHeaderBytes));
  for (const [, code, name] of header.matchAll(/\bdup\s+(\d{1,3})\s*\/([^\s/]+)\s+put\b/g)) {
    const text = glyphText(name);
    if (text !== undefined) texts.set(Number(code), text);
  }
  return texts;
}

function readGlyphCharacters(program: PdfStream): Map<number, string> {
  const characters = new Map<number, string>();
  try {
    const reader = new TtfReader(program.getReadableData());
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
