import { toColor } from "../annotations/annotation-entries.ts";
import { latin1Bytes } from "../bytes.ts";
import type { PdfFont, PdfFontStyle } from "../fonts/font.ts";
import { StandardWidthTable } from "../fonts/font-metrics.ts";
import { PdfStandardFont } from "../fonts/standard-font.ts";
import type { PdfFontFamily } from "../fonts/standard-font-metrics.ts";
import { windows1252Code } from "../fonts/windows-1252.ts";
import { PdfColor } from "../graphics/pdf-color.ts";
import { PdfReader } from "../io/pdf-reader.ts";
import type { PdfDictionary } from "../primitives/index.ts";

/** What a field's default appearance says of its text. */
export interface FieldTextStyle {
  /** A font's name in the form's resources. */
  readonly fontName: string;
  /** 0 leaves it to the reader. */
  readonly size: number;
  readonly color: PdfColor;
}

/** Reads operators such as "/Helv 12 Tf 0 0 1 rg". */
export function parseDefaultAppearance(text: string): FieldTextStyle {
  const reader = new PdfReader(latin1Bytes(text));
  const style = { fontName: "Helv", size: 0, color: new PdfColor(0, 0, 0) };
  let operands: string[] = [];
  for (let token = reader.getNextToken(); token !== ""; token = reader.getNextToken()) {
    switch (token) {
      case "/":
        operands = [];
        break;
      case "Tf":
        style.fontName = operands.at(-2) ?? style.fontName;
        style.size = Math.abs(Number(operands.at(-1))) || 0;
        operands = [];
        break;
      case "g":
      case "rg":
      case "k":
        style.color = toColor(operands.map((operand) => Number(operand) || 0)) ?? style.color;
        operands = [];
        break;
      default:
        operands.push(token);
    }
  }
  return style;
}

/** The form's own font where its codes are known, else the standard font that is most like it. */
export function createFieldFont(
  name: string,
  size: number,
  fonts: PdfDictionary | undefined,
): PdfFont {
  const source = fonts?.getDictionary(name);
  const baseFont = (source?.getName("BaseFont") ?? name).replace(/^[A-Z]{6}\+/, "");
  const multiStyle: PdfFontStyle[] = [];
  if (/Bold|^(He|Co|Ti)B/.test(baseFont)) multiStyle.push("bold");
  if (/Italic|Oblique|^(He|Co|Ti)(BI|BO|It|Ob)$/.test(baseFont)) multiStyle.push("italic");
  const font = new PdfStandardFont(familyOf(baseFont), size, { multiStyle });
  const widths = source && readWidths(source);
  if (widths) {
    font.helper.fontInternals = source;
    font.helper.metrics.widthTable = new StandardWidthTable(widths);
  }
  return font;
}

function familyOf(baseFont: string): PdfFontFamily {
  if (/^(Cour|Co(BO|Bo|Ob)$)/.test(baseFont)) return "courier";
  return /^(Times|Ti(BI|Bo|It|Ro)$)/.test(baseFont) ? "timesRoman" : "helvetica";
}

/** The widths of all codes, if they are those of Windows-1252 and the font has its letters. */
function readWidths(font: PdfDictionary): number[] | undefined {
  const given = font.getArray("Widths")?.toNumbers() ?? [];
  const first = font.getInt("FirstChar");
  const hasLetters = first <= 0x20 && first + given.length > 0x7e;
  if (!hasLetters || font.getName("Encoding") !== "WinAnsiEncoding") return undefined;
  return Array.from({ length: 256 }, (_, code) => given[code - first] ?? 0);
}

/** A text without the characters that have no code in the fonts that fields are drawn with. */
export function drawablePart(text: string): string {
  return text.replace(/[^\0-\xff]/g, (character) =>
    windows1252Code(character.charCodeAt(0)) < 0x100 ? character : "",
  );
}
