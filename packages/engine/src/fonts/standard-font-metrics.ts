/*
 * Recognises the standard family and styles that a font name stands for, and builds the metrics of
 * a family in a given style and size. The two halves do not call each other: `findStandardFont`
 * tests patterns on the name alone, while `createStandardMetrics` uses the style bits as an index
 * into `families`. The order of the faces there must therefore match the values of
 * `FontStyleBits`.
 */
import { FontStyleBits, type PdfFontStyle } from "./font.ts";
import { PdfFontMetrics, StandardWidthTable } from "./font-metrics.ts";
import {
  courierWidths,
  helveticaBoldWidths,
  helveticaWidths,
  symbolWidths,
  timesBoldItalicWidths,
  timesBoldWidths,
  timesItalicWidths,
  timesRomanWidths,
  zapfDingbatsWidths,
} from "./standard-font-widths.ts";

export type PdfFontFamily = "helvetica" | "courier" | "timesRoman" | "symbol" | "zapfDingbats";

/** PostScript name, ascent, descent and widths. */
type Face = readonly [string, number, number, Int16Array];

/** The faces stand in the order of their style bits: regular, bold, italic, bold italic. */
const families: Record<PdfFontFamily, { name: string; faces: readonly Face[] }> = {
  helvetica: {
    name: "Helvetica",
    faces: [
      ["Helvetica", 931, -225, helveticaWidths],
      ["Helvetica-Bold", 962, -228, helveticaBoldWidths],
      ["Helvetica-Oblique", 931, -225, helveticaWidths],
      ["Helvetica-BoldOblique", 962, -228, helveticaBoldWidths],
    ],
  },
  courier: {
    name: "courier",
    faces: [
      ["Courier", 805, -250, courierWidths],
      ["Courier-Bold", 801, -250, courierWidths],
      ["Courier-Oblique", 805, -250, courierWidths],
      ["Courier-BoldOblique", 801, -250, courierWidths],
    ],
  },
  timesRoman: {
    name: "TimesRoman",
    faces: [
      ["Times-Roman", 898, -218, timesRomanWidths],
      ["Times-Bold", 935, -218, timesBoldWidths],
      ["Times-Italic", 883, -217, timesItalicWidths],
      ["Times-BoldItalic", 921, -218, timesBoldItalicWidths],
    ],
  },
  symbol: { name: "Symbol", faces: [["Symbol", 1010, -293, symbolWidths]] },
  zapfDingbats: {
    name: "ZapfDingbats",
    faces: [["ZapfDingbats", 820, -143, zapfDingbatsWidths]],
  },
};

/** The standard font that is most like the one with a name; form fields have short names for these fonts. */
export function findStandardFont(baseFont: string): {
  family: PdfFontFamily;
  multiStyle: PdfFontStyle[];
} {
  const multiStyle: PdfFontStyle[] = [];
  // Case matters in the short names: "HeBO" is bold through "HeB" here and italic through "BO"
  // below, while "HeBo" is only bold. A name that matches neither pattern leaves the list empty.
  if (/Bold|^(He|Co|Ti)B/.test(baseFont)) multiStyle.push("bold");
  if (/Italic|Oblique|^(He|Co|Ti)(BI|BO|It|Ob)$/.test(baseFont)) multiStyle.push("italic");
  return { family: familyOf(baseFont), multiStyle };
}

/**
 * Each pattern is tied to the start of the name, so "ABCDEF+Courier" does not count as courier.
 * Whatever matches none of them becomes helvetica.
 */
function familyOf(baseFont: string): PdfFontFamily {
  if (/^(Cour|Co(BO|Bo|Ob)$)/.test(baseFont)) return "courier";
  if (/^(Times|Ti(BI|Bo|It|Ro)$)/.test(baseFont)) return "timesRoman";
  if (/^Symb/.test(baseFont)) return "symbol";
  return /^Za(pf)?D/.test(baseFont) ? "zapfDingbats" : "helvetica";
}

export function createStandardMetrics(
  family: PdfFontFamily,
  styleBits: number,
  size: number,
): PdfFontMetrics {
  const { name, faces } = families[family];
  const face = styleBits & (FontStyleBits.bold | FontStyleBits.italic);
  // Symbol and zapfDingbats have a single face, so their bold and italic bits must be 0; any other
  // index finds no face and the destructuring throws. `PdfStandardFont` clears these bits first.
  const [postScriptName, ascent, descent, widths] = faces[face];
  const metrics = new PdfFontMetrics();
  metrics.name = name;
  metrics.postScriptName = postScriptName;
  metrics.size = size;
  metrics.ascent = ascent;
  metrics.descent = descent;
  metrics.widthTable = new StandardWidthTable(widths, 32);
  return metrics;
}
