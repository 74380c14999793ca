/*
 * Checks by rendering that page content drawn over form fields can be seen once `uncover` has been
 * called for the place, and that the fields still work afterwards. Viewers paint annotations above
 * the page's content, so a field's background would otherwise hide the drawing. The first test
 * reads colours at fixed points across a row of fields, before and after filling some in; the
 * second looks for the colours of an appearance that must survive.
 */
import { expect, test } from "vitest";
import { buildFile, stream } from "../../../../tools/testing/build-file.ts";
import { RenderedFile } from "../../../../tools/testing/renderer.ts";
import {
  type PdfCheckBoxField,
  PdfColor,
  PdfDocument,
  PdfPen,
  PdfPoint,
  PdfRectangle,
  PdfSolidBrush,
  type PdfTextBoxField,
} from "../../src/index.ts";

/** Fields from the left to the right, each 20 points wide and as high as the page. */
const fields = [
  "/FT/Tx/T(Text)/MK<</BG[1 1 0]>>",
  "/FT/Tx/T(Drawn)/V(x)/AP<</N 5 0 R>>",
  "/FT/Btn/T(Check)/AS/Off/MK 6 0 R/AP<</N<</On 5 0 R/Off 5 0 R>>>>",
  "/FT/Btn/T(Radio)/Ff 32768/AS/Off/MK 6 0 R/AP<</N<</On 5 0 R/Off 5 0 R>>>>",
  "/FT/Btn/T(Push)/Ff 65536/MK 6 0 R/AP<</N 5 0 R>>",
  "/FT/Sig/T(Sign)/AP<</N 5 0 R>>",
  "/FT/Btn/T(Apart)/AS/Off/MK 6 0 R/AP<</N<</On 5 0 R/Off 5 0 R>>>>",
].map((entries, index) => {
  return `<</Subtype/Widget/Rect[${20 * index} 0 ${20 * index + 20} 20]${entries}>>`;
});

/**
 * Objects count from 1: 5 is the yellow appearance that the fields share, 6 the yellow background
 * in their /MK. The form's own list is empty, so the fields are found through the page's /Annots
 * alone.
 */
const file = buildFile([
  "<</Type/Catalog/Pages 2 0 R/AcroForm<</Fields[]/DA(/Helv 0 Tf 0 g)>>>>",
  "<</Type/Pages/Kids[3 0 R]/Count 1>>",
  `<</Type/Page/Parent 2 0 R/MediaBox[0 0 140 20]/Contents 4 0 R/Annots[${fields.join("")}]>>`,
  stream("", ""),
  stream("/Subtype/Form/BBox[0 0 1 1]", "1 1 0 rg 0 0 1 1 re f /Tx BMC EMC"),
  "<</BG[1 1 0]>>",
]);

/**
 * The renderer's pixels start with blue, then green, then red, so "0,0,255" is red.
 */
const names = new Map([
  ["0,0,255", "red"],
  ["0,255,255", "yellow"],
  ["255,255,255", "white"],
]);

/** The colours that an independent program shows of the fields, in their middle and above it. */
function readColors(document: PdfDocument): string[][] {
  const { pixels, width } = new RenderedFile(document.saveSync()).render(0, 1, true);
  // Row 10 lies in the middle of the 20 point page, row 3 above the line that the test draws from
  // 8 to 12.
  return [10, 3].map((y) =>
    fields.map((_, index) => {
      // Four bytes make a pixel. For field 2 in row 10 that is 4 x (10 x 140 + 40 + 10) = 5800,
      // the middle of the field.
      const start = 4 * (y * width + 20 * index + 10);
      const color = pixels.subarray(start, start + 3).join();
      return names.get(color) ?? color;
    }),
  );
}

test("what is drawn over fields is seen, and they can still be filled in", () => {
  const document = new PdfDocument({ inputBytes: file });
  const page = document.pages.at(0);
  // The rectangle ends at 119, within the sixth field. The seventh starts at 120 and is not
  // uncovered, so it still hides the line, which runs on to 140.
  document.form.uncover(page, [new PdfRectangle(0, 8, 119, 4)]);
  const pen = new PdfPen(new PdfColor(255, 0, 0), { width: 4 });
  page.graphics.drawLine(pen, new PdfPoint(0, 10), new PdfPoint(140, 10));
  // "Drawn" has no background in /MK. Its yellow stands only in its appearance and goes with it,
  // which leaves white above the line.
  const drawn = [
    ["red", "red", "red", "red", "red", "red", "yellow"],
    ["yellow", "white", "yellow", "yellow", "yellow", "yellow", "yellow"],
  ];
  expect(readColors(document)).toEqual(drawn);

  const opened = new PdfDocument({ inputBytes: document.saveSync() });
  const [text, , check] = opened.form.fields;
  // New values make the fields draw themselves again, which must not bring back a background over
  // the line. A space leaves no ink that could change the colours.
  (text as PdfTextBoxField).text = " ";
  (check as PdfCheckBoxField).isChecked = true;
  (check as PdfCheckBoxField).isChecked = false;
  expect(readColors(opened)).toEqual(drawn);
});

test("a text that a form shows in its own way keeps that look", () => {
  // The look shows a large blue "M" while the value is "5" and the form's default colour is black,
  // so blue in the result can come only from this look.
  const look = "1 1 0 rg 0 0 20 20 re B /Tx BMC q BT 0 0 1 rg /F 30 Tf 0 0 Td (M) Tj ET Q EMC";
  const font = "/Resources<</Font<</F<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>>>>>";
  const document = new PdfDocument({
    inputBytes: buildFile([
      "<</Type/Catalog/Pages 2 0 R/AcroForm<</Fields[]/DA(/Helv 0 Tf 0 g)>>>>",
      "<</Type/Pages/Kids[3 0 R]/Count 1>>",
      `<</Type/Page/Parent 2 0 R/MediaBox[0 0 20 20]/Annots[<</Subtype/Widget/Rect[0 0 20 20]
        /FT/Tx/T(Price)/V(5)/MK<</BG[1 1 0]>>/AP<</N 4 0 R>>>>]>>`,
      stream(`/Subtype/Form/BBox[0 0 20 20]${font}`, look),
    ]),
  });
  const page = document.pages.at(0);
  const bounds = new PdfRectangle(0, 0, 20, 20);
  document.form.uncover(page, [bounds]);
  page.graphics.drawRectangle(bounds, { brush: new PdfSolidBrush(new PdfColor(255, 0, 0)) });
  const { pixels } = new RenderedFile(document.saveSync()).render(0, 1, true);
  const colors = new Set<string>();
  for (let at = 0; at < pixels.length; at += 4) colors.add(pixels.subarray(at, at + 3).join());
  // Blue is "255,0,0" here and red "0,0,255". Both must occur: the letter is kept, and the red
  // drawn on the page shows around it. Blended edge colours may occur too.
  expect([...colors]).toEqual(expect.arrayContaining(["0,0,255", "255,0,0"]));
});
