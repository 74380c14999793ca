/*
 * Works out which text a widget shows and pairs it with a function that draws it. The field's type
 * picks a reader, which takes the value from the dictionaries at once; drawing waits until the
 * caller supplies a place with graphics, font and area. The text is there before that, so a caller
 * can check it against a font. Types without a reader, such as check boxes and signatures, give
 * undefined.
 */
import { joinLetters, toVisualLine } from "../fonts/rtl/visual-line.ts";
import { PdfRectangle } from "../geometry.ts";
import { PdfBrushes, PdfSolidBrush } from "../graphics/pdf-brush.ts";
import { PdfColor } from "../graphics/pdf-color.ts";
import { readShortText } from "../lettering/read-text.ts";
import { drawCells, drawLine, drawParagraphs, type TextPlace } from "../lettering/text-box.ts";
import { maxCells, maxFieldLength } from "../limits.ts";
import { PdfArray, type PdfDictionary } from "../primitives/index.ts";
import { drawCellBorders } from "./field-box.ts";
import { numberOf, readOptions } from "./field-entries.ts";
import { FieldFlags, isComb } from "./field-flags.ts";
import { fillCells, findOptions, limitText } from "./field-rules.ts";
import { countRows, type PdfFieldStyle, readCaption } from "./field-style.ts";
import { findFlags, getFieldType, type PdfFieldType, parentsOf } from "./field-tree.ts";

/** What a field shows. */
interface FieldContent {
  /** All letters that are drawn. */
  readonly text: string;
  draw(place: TextPlace): void;
}

interface FieldSource {
  readonly widget: PdfDictionary;
  readonly flags: number;
  readonly style: PdfFieldStyle;
}

const readers: Partial<Record<PdfFieldType, (source: FieldSource) => FieldContent>> = {
  textField: readTextField,
  comboBox: readComboBox,
  listBox: readListBox,
  pushButton: readPushButton,
};

/** Undefined for a field that isn't text. */
export function describeContent(
  widget: PdfDictionary,
  style: PdfFieldStyle,
): FieldContent | undefined {
  // The widget stands first, so its own type and flags win over those it inherits.
  const lineage = [widget, ...parentsOf(widget)];
  const type = getFieldType(lineage);
  return type && readers[type]?.({ widget, flags: findFlags(lineage), style });
}

function readTextField({ widget, flags, style }: FieldSource): FieldContent {
  const value = readShortText(widget.getValue("V"));
  const isPassword = (flags & FieldFlags.password) !== 0;
  // The text given to the caller is masked too, not only what is drawn.
  const text = isPassword ? "*".repeat(value.length) : value;
  if (flags & FieldFlags.multiline) return { text, draw: (place) => drawParagraphs(place, text) };
  const count = isComb(flags) ? numberOf(widget.getValue("MaxLen")) : 0;
  // A missing MaxLen counts as 0, so such a comb is drawn as a plain line, as is one with more
  // than maxCells cells.
  if (count <= 0 || count > maxCells) return { text, draw: (place) => drawLine(place, text) };
  return {
    text,
    draw(place) {
      drawCellBorders(place.graphics, style, count);
      // The cut comes before the letters are put in visual order; afterwards it could take away
      // the beginning of a right-to-left text.
      const letters = toVisualLine(joinLetters(limitText(text, count)));
      drawCells(place, fillCells(letters, count, place.alignment));
    },
  };
}

function readComboBox({ widget }: FieldSource): FieldContent {
  const value = readShortText(widget.getValue("V"));
  const options = readOptions(widget.getValue("Opt"));
  // With an option of value "de" and text "Germany", the value "de" shows as "Germany". A value
  // that no option has is shown as it is.
  const text = options[findOptions(options, [value])[0]]?.text ?? value;
  return { text, draw: (place) => drawLine(place, text) };
}

const marker = new PdfSolidBrush(new PdfColor(0, 51, 113));

/** The options from the first visible one on, those chosen marked. */
function readListBox({ widget, style }: FieldSource): FieldContent {
  // The same fallback as in countRows, so that the rows counted fit the size drawn.
  const fontSize = style.fontSize || 12;
  const options = readOptions(widget.getValue("Opt"));
  const value = widget.getValue("V");
  const values = value instanceof PdfArray ? value.elements.slice(0, maxFieldLength) : [value];
  const chosen = new Set(findOptions(options, values.map(readShortText)));
  // findOptions sorts its places, so this is the topmost chosen option, or 0 if none is chosen.
  const [first = 0] = chosen;
  const rows = countRows(widget.getRectangle("Rect") ?? new PdfRectangle(0, 0, 0, 0), style);
  const top = widget.getValue("TI");
  // Where the file doesn't say, what is chosen is in view.
  const nearest = first < rows ? 0 : Math.min(first, options.length - rows);
  // With 20 options, 5 rows and option 17 chosen, the list starts at 15, so that its last page is
  // full. A negative TI counts as 0.
  const start = Math.max(0, top ? numberOf(top) : nearest);
  // Some fonts have lower lines.
  const end = start + Math.min(maxFieldLength, 2 * Math.max(1, rows));
  const texts = options.slice(start, end).map(({ text }) => text);
  return {
    text: texts.join("\n"),
    draw(place) {
      const { graphics, area } = place;
      // One font is picked for all rows together, so that a single line height spaces them.
      const font = place.font.forText(texts.join("\n"));
      font.helper.setSize(fontSize);
      for (const [index, text] of texts.entries()) {
        const y = area.y + index * font.height;
        // A row that begins inside the area is still drawn, even if it ends below it.
        if (y >= area.bottom) break;
        const line = new PdfRectangle(area.x, y, area.width, font.height);
        // The index counts from the first row shown, the chosen places from the start of the list:
        // with start 15, row 2 is option 17.
        const isChosen = chosen.has(start + index);
        if (isChosen) graphics.drawRectangle(line, { brush: marker });
        const brush = isChosen ? PdfBrushes.white : place.brush;
        drawLine({ ...place, font, area: line, brush, fontSize }, text);
      }
    },
  };
}

function readPushButton({ widget }: FieldSource): FieldContent {
  const text = readCaption(widget);
  // A caption is centred whatever alignment the field's style has.
  return { text, draw: (place) => drawLine({ ...place, alignment: "center" }, text) };
}
