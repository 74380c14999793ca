// ISO 32000-2, 9.4: text objects.

import { type FontRun, FontStyleBits, type PdfFont } from "../fonts/font.ts";
import { StringTokenizer } from "../fonts/string-tokenizer.ts";
import { PdfRectangle, PdfTransformationMatrix } from "../geometry.ts";
import { PdfDictionary, PdfStream, PdfString } from "../primitives/index.ts";
import { PdfSolidBrush } from "./pdf-brush.ts";
import { PdfColor } from "./pdf-color.ts";
import { PdfGraphicsHelper } from "./pdf-graphics-helper.ts";
import { PdfPen } from "./pdf-pen.ts";
import { PdfResources } from "./pdf-resources.ts";
import { getLineStart, getWordSpacing, type TextBlock } from "./text-block.ts";

/** The way italic letters lean. */
export const slant = PdfTransformationMatrix.skew(0, 11);

/** Writes the operators that show a text. */
export function showText(helper: PdfGraphicsHelper, block: TextBlock): void {
  const { font, layout, box, baseline } = block;
  const { writer } = helper;
  // Undefined at first, so the first run shown selects its settings whatever the state holds.
  let selected: PdfFont | undefined;
  writer.writeOperator("BT");
  layout.lines.forEach((line, index) => {
    let x = box.x + getLineStart(line, block);
    const y = baseline + index * layout.lineHeight;
    const spacing = getWordSpacing(line, block);
    for (const run of font.arrangeLine(line.text, line.isRightToLeft)) {
      if (run.text === "") continue;
      // A run may come in another font than the block's; that font takes on the block's size
      // before it is selected and measured.
      run.font.helper.setSize(font.size);
      if (run.font !== selected) selectTextSettings(helper, run.font, block);
      selected = run.font;
      const isSlanted = (run.font.imitatedStyleBits & FontStyleBits.italic) !== 0;
      const place = PdfTransformationMatrix.placing(x, -y);
      writer.modifyTransformationMatrix(isSlanted ? slant.multiply(place) : place);
      // The next run is placed from this x, so the width returned has to include all character and
      // word spacing.
      x += showRun(helper, run, spacing, block);
    }
  });
  writer.endText();
}

/** Shows an opaque text through a group that isn't: not all renderers can do without for letters that are pictures. */
export function showAsGroup(helper: PdfGraphicsHelper, block: TextBlock): void {
  const { font, layout, box, brush } = block;
  const { r, g, b } = brush.color;
  const { width, height } = layout.size;
  const area = box.union(new PdfRectangle(box.x, box.y, width, height));
  // Lines wider than the box can stick out at either side, so the overhang plus one font size is
  // added all round: a width of 120 in a box of 100 at size 12 gives 32.
  const { x, y, right, bottom } = area.inset(-Math.max(0, width - box.width) - font.size);
  const content = new PdfStream();
  const resources = new PdfResources();
  const group = new PdfDictionary();
  group.setName("S", "Transparency");
  content.setName("Type", "XObject");
  content.setName("Subtype", "Form");
  // Y is negated as in showText, which makes the bottom edge the lower value.
  content.setArray("BBox", [x, -bottom, right, -y]);
  content.addItems("Group", group);
  content.addItems("Resources", resources);
  const canvas = new PdfGraphicsHelper({ size: area.size, content, resources });
  // The colour goes in without its opacity. That is selected once for the group as a whole, and
  // has to be set before the group is drawn.
  showText(canvas, { ...block, brush: new PdfSolidBrush(new PdfColor(r, g, b)) });
  helper.selectOpacity({ brush });
  helper.writer.executeObject(helper.resources.nameOf({ element: content }));
}

function selectTextSettings(
  helper: PdfGraphicsHelper,
  font: PdfFont,
  { brush, format }: TextBlock,
): void {
  const { state, writer } = helper;
  const isBold = (font.imitatedStyleBits & FontStyleBits.bold) !== 0;
  // Bold is imitated by outlining the letters in the brush's colour, 0.4 wide at size 12.
  // Rendering mode 2 fills and strokes, 0 only fills.
  const pen = isBold ? new PdfPen(brush.color, { width: font.size / 30 }) : undefined;
  helper.stateControl({ pen, brush, font });

  const renderingMode = isBold ? 2 : 0;
  // Operators are written only where the state differs, so the state must change along with each
  // one, or later text would miss a setting it needs.
  if (state.textRenderingMode !== renderingMode) {
    writer.setTextRenderingMode(renderingMode);
    state.textRenderingMode = renderingMode;
  }
  const characterSpacing = format?.characterSpacing ?? 0;
  if (state.characterSpacing !== characterSpacing) {
    writer.setCharacterSpacing(characterSpacing);
    state.characterSpacing = characterSpacing;
  }
  selectWordSpacing(helper, format?.wordSpacing ?? 0);
  if (state.textScaling !== 100) {
    writer.setTextScaling(100);
    state.textScaling = 100;
  }
}

function selectWordSpacing({ state, writer }: PdfGraphicsHelper, spacing: number): void {
  if (state.wordSpacing === spacing) return;
  writer.setWordSpacing(spacing);
  state.wordSpacing = spacing;
}

/** Shows letters from where the text stands, and returns how far they lead. */
function showRun(
  helper: PdfGraphicsHelper,
  { font, text }: FontRun,
  wordSpacing: number,
  { format }: TextBlock,
): number {
  const { writer } = helper;
  // Such fonts get their word gaps from moves between the parts, the others from the word spacing
  // operator.
  const placesWords = font.placesWords && wordSpacing !== 0;
  if (!placesWords) selectWordSpacing(helper, wordSpacing);
  const characterSpacing = format?.characterSpacing ?? 0;
  let start = 0;
  let width = 0;
  // Splitting behind each space keeps it with its word: "a b" gives "a " and "b".
  for (const part of placesWords ? text.split(/(?<= )/) : [text]) {
    // The move counts from where the previous part began, not from where its letters ended, so it
    // takes that part's width alone.
    if (width > 0) writer.startNextLine(width, 0);
    writer.showNextLineText(PdfString.fromBytes(font.encodeText(part), false));
    start += width;
    const spaces = StringTokenizer.getCharacterCount(part);
    width = font.getTextWidth(part, 0, part.length) * 0.001 * font.size;
    // With 800 units at size 10, two characters spaced by 1 and one space widened by 3, this gives
    // 8 + 2 + 3 = 13.
    width += part.length * characterSpacing + spaces * wordSpacing;
  }
  return start + width;
}
