// ISO 32000-2, 9.6: simple fonts.

import { decodeText, latin1Bytes } from "../../bytes.ts";
import { PdfStandardFont } from "../../fonts/standard-font.ts";
import { findStandardFont } from "../../fonts/standard-font-metrics.ts";
import { windows1252Code } from "../../fonts/windows-1252.ts";
import { PdfTransformationMatrix } from "../../geometry.ts";
import { PdfArray, type PdfDictionary, PdfNumber } from "../../primitives/index.ts";
import type { FontCodes } from "./font-structure.ts";
import { symbolCharacters } from "./glyph-list.ts";
import { readEncoding } from "./simple-encoding.ts";

/** A font whose codes are single bytes, or as many as a Chinese character has in the file. */
export function readSimpleFont(font: PdfDictionary, baseFont: string): FontCodes {
  const encoding = readEncoding(font, baseFont);
  const widths = font.getArray("Widths");
  const first = font.getInt("FirstChar");
  const last = font.getInt("LastChar") || Infinity;
  const missing = font.getDictionary("FontDescriptor")?.getNumber("MissingWidth");
  const isDrawn = font.getName("Subtype") === "Type3";
  const standard = isDrawn ? () => 0 : standardWidths(baseFont);
  const { unit, ...size } = isDrawn ? drawnSize(font) : usualSize;
  const givenWidth = (code: number) => {
    const width = code <= last ? widths?.resolve(code - first) : undefined;
    return width instanceof PdfNumber ? width.value * unit : missing;
  };
  const isChinese = isWrittenInChinese(font, baseFont);
  return {
    ...size,
    isVertical: false,
    codeLength: (data, at) => (isChinese && data[at] > 0x80 ? 2 : 1),
    text: (code) => (code.length === 2 ? decodeText(code, "gbk") : encoding(code[0])),
    width: (code, text) =>
      code.reduce((width, byte) => width + (givenWidth(byte) ?? standard(byte, text)), 0),
    ...(widths && {
      advance: (code) => code.reduce((width, byte) => width + (givenWidth(byte) ?? 0), 0),
    }),
  };
}

const chineseFonts = /^(?:新?宋|仿宋|黑体|楷体|隶书|幼圆)/;

/**
 * Some programs have both the name of a font and its text in the encoding that Chinese systems use, whatever the
 * /Encoding says. A font program that the file brings along knows single bytes only.
 */
function isWrittenInChinese(font: PdfDictionary, baseFont: string): boolean {
  if (!chineseFonts.test(decodeText(latin1Bytes(baseFont), "gbk"))) return false;
  return !font.getDictionary("FontDescriptor")?.containsKey("FontFile2");
}

/** The widths of the standard font that a font without widths is drawn with. */
function standardWidths(baseFont: string): (code: number, text: string) => number {
  const { family, multiStyle } = findStandardFont(baseFont);
  const { widthTable } = new PdfStandardFont(family, 1, { multiStyle }).helper.metrics;
  return (code, text) => {
    let place = code;
    // The file may have given its letters other codes than the font has.
    if (family === "symbol") place = 0x20 + symbolCharacters.indexOf(text);
    else if (family !== "zapfDingbats") place = windows1252Code(text.charCodeAt(0));
    if (place >= 0x20 && place < 0x100) return widthTable.at(place);
    // What the font lacks leaves a blank.
    return code < 0x20 ? 0 : widthTable.at(0x20);
  };
}

interface LetterSize {
  readonly scale: number;
  readonly ascent: number;
  readonly descent: number;
  /** What the font's widths count, in thousandths of a letter's size. */
  readonly unit: number;
}

const usualSize: LetterSize = { scale: 1, ascent: 0.75, descent: -0.25, unit: 1 };

/**
 * A Type 3 font draws its letters in units of its own, and may turn them over. Its /FontBBox may be empty, or as flat as
 * its only dash; but letters are about half as wide as they are high.
 */
function drawnSize(font: PdfDictionary): LetterSize {
  const numbers = font.getArray("FontMatrix")?.toNumbers(6);
  const matrix = PdfTransformationMatrix.fromNumbers(numbers) ?? usualMatrix;
  const { a, d } = matrix;
  const given = new PdfArray(font.getArray("Widths")?.elements.slice(0, 256)).toNumbers() ?? [];
  const widths = given.filter((width) => width > 0);
  const width = widths.reduce((sum, next) => sum + next / widths.length, 0);
  const box = font.getRectangle("FontBBox");
  if (box && d !== 0 && 2 * box.height > width) {
    const { y, height, maxY } = matrix.transformBounds(box);
    return { scale: height, ascent: maxY / height, descent: y / height, unit: (1000 * a) / height };
  }
  const scale = Math.abs(2 * width * d) || 1;
  const sign = d < 0 ? -1 : 1;
  return { scale, ascent: sign * 0.75, descent: sign * -0.25, unit: (1000 * a) / scale };
}

const usualMatrix = PdfTransformationMatrix.placing(0, 0, 0.001, 0.001);
