/*
 * Holds the fixed measurements of seven Chinese, Japanese and Korean font families and turns one
 * of them, with a style and a size, into font metrics. Figures that two families share sit in a
 * common object that is spread into both, and each family adds its own. The metrics take only the
 * names, ascent, descent and half widths; the encoding, the ordering and the descriptor figures
 * are read straight from the exported table.
 */
import { FontStyleBits } from "./font.ts";
import { CjkDifferentWidth, CjkSameWidth, CjkWidthTable, PdfFontMetrics } from "./font-metrics.ts";

export type PdfCjkFontFamily = keyof typeof cjkFamilies;

interface CjkFamily {
  name: string;
  baseName: string;
  ascent: number;
  descent: number;
  /** Codes half as wide as the others. A single code is written with a width of its own. */
  halfWidths: readonly (readonly [first: number, last?: number])[];
  encoding: string;
  ordering: string;
  supplement: number;
  flags: number;
  fontBox: readonly number[];
  averageWidth: number;
  capHeight: number;
  xHeight: number;
}

/**
 * Half widths are missing here because the two Korean families differ: one begins with codes 1 to
 * 127, the other with 1 to 95.
 */
const korean = {
  ascent: 880,
  descent: -120,
  encoding: "UniKS-UCS2-H",
  ordering: "Korea1",
  supplement: 1,
  averageWidth: 1000,
  capHeight: 880,
  xHeight: 616,
};
/**
 * The descent and average width are left to each family. Without `as const` the pairs would widen
 * to `number[]` and fail the tuple type of `halfWidths`.
 */
const japanese = {
  ascent: 857,
  halfWidths: [[1, 95] as const, [231, 632] as const],
  encoding: "UniJIS-UCS2-H",
  ordering: "Japan1",
  supplement: 2,
  capHeight: 718,
  xHeight: 500,
};
const traditionalChinese = {
  ascent: 880,
  descent: -120,
  halfWidths: [[1, 95] as const, [13648, 13742] as const],
  encoding: "UniCNS-UCS2-H",
  ordering: "CNS1",
  supplement: 0,
  averageWidth: 1000,
  capHeight: 880,
  xHeight: 616,
};

/**
 * `satisfies` checks each entry but keeps the literal keys, from which `PdfCjkFontFamily` is
 * derived; a `Record<string, CjkFamily>` annotation would make that type accept any string.
 */
export const cjkFamilies = {
  hanyangSystemsGothicMedium: {
    ...korean,
    name: "HanyangSystemsGothicMedium",
    baseName: "HYGoThic-Medium",
    halfWidths: [
      [1, 127],
      [8094, 8190],
    ],
    flags: 4,
    fontBox: [-6, -145, 1003, 880],
  },
  hanyangSystemsShinMyeongJoMedium: {
    ...korean,
    name: "HanyangSystemsShinMyeongJoMedium",
    baseName: "HYSMyeongJo-Medium",
    halfWidths: [
      [1, 95],
      [8094, 8190],
    ],
    flags: 6,
    fontBox: [0, -148, 1001, 880],
  },
  heiseiKakuGothicW5: {
    ...japanese,
    name: "HeiseiKakuGothicW5",
    baseName: "HeiseiKakuGo-W5",
    descent: -125,
    flags: 4,
    fontBox: [-92, -250, 1010, 925],
    averageWidth: 689,
  },
  heiseiMinchoW3: {
    ...japanese,
    name: "HeiseiMinchoW3",
    baseName: "HeiseiMin-W3",
    descent: -143,
    flags: 6,
    fontBox: [-123, -257, 1001, 910],
    averageWidth: 702,
  },
  monotypeHeiMedium: {
    ...traditionalChinese,
    name: "MonotypeHeiMedium",
    baseName: "MHei-Medium",
    flags: 4,
    fontBox: [-45, -250, 1015, 887],
  },
  monotypeSungLight: {
    ...traditionalChinese,
    name: "MonotypeSungLight",
    baseName: "MSung-Light",
    flags: 6,
    fontBox: [-160, -249, 1015, 888],
  },
  sinoTypeSongLight: {
    name: "SinoTypeSongLight",
    baseName: "STSong-Light",
    ascent: 880,
    descent: -120,
    halfWidths: [[1, 95], [814, 939], [7712], [7716]],
    encoding: "UniGB-UCS2-H",
    ordering: "GB1",
    supplement: 2,
    flags: 6,
    fontBox: [-25, -254, 1000, 880],
    averageWidth: 1000,
    capHeight: 880,
    xHeight: 616,
  },
} satisfies Record<string, CjkFamily>;

export function createCjkMetrics(
  fontFamily: PdfCjkFontFamily,
  styleBits: number,
  size: number,
): PdfFontMetrics {
  // Widening to `CjkFamily` gives all families one tuple type, in which `last` may be undefined.
  const family: CjkFamily = cjkFamilies[fontFamily];
  const style =
    (styleBits & FontStyleBits.bold ? "Bold" : "") +
    (styleBits & FontStyleBits.italic ? "Italic" : "");
  const metrics = new PdfFontMetrics();
  metrics.name = family.name;
  // Bold and italic together give "HeiseiMin-W3,BoldItalic"; with neither, `style` is empty and no
  // comma is added.
  metrics.postScriptName = family.baseName + (style && `,${style}`);
  metrics.size = size;
  metrics.ascent = family.ascent;
  metrics.descent = family.descent;
  // [814, 939] becomes one range of width 500, while [7712] has no `last` and becomes a list
  // holding a single width.
  metrics.widthTable = new CjkWidthTable(
    family.halfWidths.map(([first, last]) =>
      last === undefined ? new CjkDifferentWidth(first, [500]) : new CjkSameWidth(first, last, 500),
    ),
  );
  return metrics;
}
