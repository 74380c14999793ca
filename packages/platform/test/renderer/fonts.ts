/*
 * Builds a small PDF out of a list of objects. A reference such as `5 0 R` means the fifth entry,
 * so the order of the list matters.
 */
import { buildFile, stream } from "../../../../tools/testing/build-file.ts";

/** A page of 100 x 100 points with one large character, whose font is not in the file. */
export function makeForeignText(ordering: string, encoding: string, code: string): Uint8Array {
  // `code` is hexadecimal and is read through `encoding`, so both must fit `ordering`, as 4E2D
  // does with UniGB-UTF16-H and GB1.
  return buildFile([
    "<</Type/Catalog/Pages 2 0 R>>",
    "<</Type/Pages/Kids[3 0 R]/Count 1/MediaBox[0 0 100 100]>>",
    "<</Type/Page/Parent 2 0 R/Contents 4 0 R/Resources<</Font<</F 5 0 R>>>>>>",
    stream("", `BT /F 80 Tf 10 20 Td <${code}> Tj ET`),
    `<</Type/Font/Subtype/Type0/BaseFont/Song/Encoding/${encoding}/DescendantFonts[6 0 R]>>`,
    "<</Type/Font/Subtype/CIDFontType0/BaseFont/Song/FontDescriptor 7 0 R" +
      `/CIDSystemInfo<</Registry(Adobe)/Ordering(${ordering})/Supplement 0>>>>`,
    "<</Type/FontDescriptor/FontName/Song/Flags 4/FontBBox[0 -200 1000 900]/ItalicAngle 0" +
      "/Ascent 900/Descent -200/CapHeight 700/StemV 80>>",
  ]);
}
