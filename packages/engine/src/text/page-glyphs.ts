// ISO 32000-2, 8.10, 9.4.3 and 14.6: form XObjects, text-showing operators and marked content.

import { type ContentOperand, ContentReader } from "../content/content-reader.ts";
import { PdfTransformationMatrix } from "../geometry.ts";
import { maxNesting, maxPageContentBytes, maxPageGlyphs } from "../limits.ts";
import type { PdfPage } from "../pages/pdf-page.ts";
import {
  PdfDictionary,
  PdfName,
  PdfNumber,
  PdfStream,
  type PdfString,
} from "../primitives/index.ts";
import { replaceText } from "./actual-text.ts";
import type { FontStructure } from "./decoding/font-structure.ts";
import { PageReading } from "./page-reading.ts";
import { GlyphRun, type PlacedGlyph } from "./placed-glyph.ts";
import { leaveOutCopies } from "./repeated-glyphs.ts";
import {
  advanceText,
  changeTextState,
  createTextState,
  numberAt,
  startNextLine,
  type TextState,
} from "./text-state.ts";

/** The glyphs of a page in the order in which its content shows them. Nothing in the document changes. */
export function readPageGlyphs({ helper }: PdfPage): readonly PlacedGlyph[] {
  const resources = helper.dictionary.getValue("Resources");
  const reading = new PageReading();
  // The page's text starts from `createTextState` with the page's own matrix. The cut after
  // `combineContent` holds the limit even if the combined content comes out longer.
  new TextWalk(
    reading,
    resources instanceof PdfDictionary ? resources : new PdfDictionary(),
    createTextState(helper.fromNative),
  ).read(helper.combineContent(maxPageContentBytes).subarray(0, maxPageContentBytes));
  return leaveOutCopies(reading.glyphs);
}

/** Forms that show no text, such as drawings that all pages share, with the data that they had. */
const silentForms = new WeakMap<PdfStream, Uint8Array>();

/** A marked-content sequence that is open. */
interface MarkedContent {
  /** Stands for all that the sequence shows. */
  readonly text: PdfString | undefined;
  /**
   * Index in the page's glyph list of the first glyph that the sequence may add;
   * `#endMarkedContent` takes out everything from here on.
   */
  readonly start: number;
  /** Whether this sequence or one around it has such a text. */
  readonly isReplaced: boolean;
}

/** Follows the content of a page, or of one form on it, as far as it places text. */
class TextWalk {
  readonly #page: PageReading;
  readonly #resources: PdfDictionary;
  /**
   * Operators write into this object in place; only `Q` puts another one here.
   */
  #state: TextState;
  readonly #saved: TextState[] = [];
  readonly #marked: MarkedContent[] = [];
  /** By their names in the resources. */
  readonly #fonts = new Map<string, FontStructure>();

  constructor(page: PageReading, resources: PdfDictionary, state: TextState) {
    this.#page = page;
    this.#resources = resources;
    this.#state = state;
  }

  read(data: Uint8Array): void {
    // Counted before reading, so that a form drawn over and over uses up the page's limit even
    // when it is tiny.
    this.#page.countContent(data);
    const reader = new ContentReader(data);
    for (let operator = reader.next(); operator !== undefined; operator = reader.next()) {
      if (!this.#page.admitOperator()) break;
      this.#apply(operator, reader.operands);
    }
    // Sequences that the content leaves open end with it, innermost first, so that their text
    // still replaces their glyphs. None reaches from a form into the content that draws it.
    while (this.#marked.length > 0) this.#endMarkedContent();
  }

  #apply(operator: string, operands: readonly ContentOperand[]): void {
    const state = this.#state;
    switch (operator) {
      case "q":
        // It has to be a copy: `Tf` and others change the state in place, and `Q` would otherwise
        // bring back the changed values.
        push(this.#saved, { ...state });
        break;
      case "Q":
        // A `Q` without its `q` leaves the state as it is.
        this.#state = this.#saved.pop() ?? state;
        break;
      case "Tf":
        // Operands are counted from the end, so surplus ones in front do no harm. Without a name
        // the font stays, but the size is still set.
        state.font = this.#findFont(operands.at(-2));
        state.fontSize = numberAt(operands, -1);
        break;
      case "gs":
        this.#setParameters(operands.at(-1));
        break;
      case "Tj":
        this.#show(operands.at(-1));
        break;
      case "TJ":
        this.#showAll(operands.at(-1));
        break;
      case '"':
        state.wordSpacing = numberAt(operands, -3);
        state.characterSpacing = numberAt(operands, -2);
        startNextLine(state);
        this.#show(operands.at(-1));
        break;
      case "'":
        startNextLine(state);
        this.#show(operands.at(-1));
        break;
      case "Do":
        this.#drawForm(operands.at(-1));
        break;
      case "BMC":
      case "BDC":
        this.#beginMarkedContent(operands.at(-1));
        break;
      case "EMC":
        this.#endMarkedContent();
        break;
      default:
        changeTextState(state, operator, operands);
    }
  }

  #findFont(name: ContentOperand | undefined): FontStructure | undefined {
    if (!(name instanceof PdfName)) return this.#state.font;
    let font = this.#fonts.get(name.value);
    if (!font) {
      // A name that the resources lack gives `undefined`, for which `readFont` takes its default
      // font. Names hold only for these resources, so each walk keeps its own map.
      font = this.#page.readFont(this.#resources.getDictionary("Font")?.getDictionary(name));
      this.#fonts.set(name.value, font);
    }
    return font;
  }

  /** Of the many parameters that a name can stand for, the font places text. */
  #setParameters(name: ContentOperand | undefined): void {
    if (!(name instanceof PdfName)) return;
    const parameters = this.#resources.getDictionary("ExtGState")?.getDictionary(name);
    const font = parameters?.getArray("Font");
    const [dictionary, size] = [font?.resolve(0), font?.resolve(1)];
    // Font and size change together or not at all.
    if (!(dictionary instanceof PdfDictionary && size instanceof PdfNumber)) return;
    this.#state.font = this.#page.readFont(dictionary);
    this.#state.fontSize = size.value;
  }

  #showAll(items: ContentOperand | undefined): void {
    for (const item of Array.isArray(items) ? items : [items]) {
      // Numbers are thousandths of the font size and count backwards: 250 at size 12 gives -3, and
      // -250 gives 3.
      if (typeof item === "number") advanceText(this.#state, (-item / 1000) * this.#state.fontSize);
      else this.#show(item);
    }
  }

  #show(string: ContentOperand | undefined): void {
    // Counted before the checks below, so that a string which shows nothing in this state, for
    // lack of a font for example, still keeps its form out of `silentForms`.
    this.#page.shownStrings++;
    const { font, fontSize, horizontalScaling, rise, textMatrix, matrix } = this.#state;
    if (!(string instanceof Uint8Array && string.length > 0) || !font || fontSize === 0) return;
    const size = fontSize * font.codes.scale;
    // Leads from shares of the letter size to text space. At size 12 without scaling, 0.5 along
    // the line is 6 to the right, or 6 down in vertical writing.
    const letter = font.codes.isVertical
      ? new PdfTransformationMatrix(0, -size, size * horizontalScaling, 0, 0, rise)
      : new PdfTransformationMatrix(size * horizontalScaling, 0, 0, size, 0, rise);
    // Vertical writing leads down, and what the file puts between its letters still leads up.
    const forward = font.codes.isVertical ? -1 : 1;
    // In the same shares as the widths: a spacing of 2 at size 10 is 0.2, or -0.2 in vertical
    // writing.
    const letterSpacing = (forward * this.#state.characterSpacing) / size;
    const toPage = letter.multiply(textMatrix).multiply(matrix);
    // Huge operands can overflow; such a string places no glyphs and doesn't move the text on.
    if (!toPage.elements.every(Number.isFinite)) return;
    // One run for the whole string: `isOnLine` keeps glyphs that share a run on one line without
    // comparing places.
    const run = new GlyphRun(font, toPage, letterSpacing);
    const { a, b, c, d, e, f } = toPage;
    const wordSpacing = (forward * this.#state.wordSpacing) / size;
    const { glyphs } = this.#page;
    let distance = 0;
    // One `TJ` can hold many strings, so the limit is applied here too: with room for 3 glyphs,
    // only the first 3 bytes are decoded.
    const shown = string.subarray(0, maxPageGlyphs - glyphs.length);
    for (const { text, width, advance, isSpace, offset } of font.decode(shown)) {
      // The offset shifts this glyph alone; `distance` leaves it out, so the next glyph stands
      // where it would anyway.
      const along = distance + (offset?.along ?? 0);
      const across = offset?.across ?? 0;
      const [x, y] = [e + a * along + c * across, f + b * along + d * across];
      glyphs.push({ text, run, x, y, width });
      distance += advance + letterSpacing + (isSpace ? wordSpacing : 0);
    }
    // Back to text space. In vertical writing an advance of 1 with a spacing of 2 at size 10 makes
    // 1 - 0.2 = 0.8, and the text moves by -8.
    advanceText(this.#state, forward * distance * size);
  }

  #drawForm(name: ContentOperand | undefined): void {
    if (!(name instanceof PdfName)) return;
    const form = this.#resources.getDictionary("XObject")?.resolve(name);
    if (!(form instanceof PdfStream) || form.getName("Subtype") !== "Form") return;
    const page = this.#page;
    // An entry counts only while the form still has the same data object; with new data it is read
    // again.
    if (!page.admitsForm(form) || silentForms.get(form) === form.dataStream) return;
    const shownBefore = page.shownStrings;
    const own = PdfTransformationMatrix.fromNumbers(form.getArray("Matrix")?.toNumbers(6));
    const matrix = own ? own.multiply(this.#state.matrix) : this.#state.matrix;
    const resources = form.getDictionary("Resources");
    // While it is in the set, `admitsForm` refuses the form, so it can't draw itself, directly or
    // through others. It is taken out afterwards because the page may draw it again.
    page.openForms.add(form);
    // The form gets a copy of the state, so its fonts and positions don't leak into what follows.
    new TextWalk(page, resources ?? this.#resources, { ...this.#state, matrix }).read(
      form.getReadableData(),
    );
    page.openForms.delete(form);
    // Without resources of its own it may show text on another page.
    const isWhole = resources && page.openForms.size === 0 && !page.isFull;
    // Inside another form, or on a full page, something may have been passed over, and finding no
    // strings would prove nothing.
    if (isWhole && page.shownStrings === shownBefore) silentForms.set(form, form.dataStream);
  }

  #beginMarkedContent(properties: ContentOperand | undefined): void {
    const entries =
      properties instanceof PdfName
        ? this.#resources.getDictionary("Properties")?.getDictionary(properties)
        : properties;
    const actual = entries instanceof PdfDictionary ? entries.getString("ActualText") : undefined;
    const isInReplaced = this.#marked.at(-1)?.isReplaced ?? false;
    // The outer text already stands for everything inside, so an inner one is ignored.
    const text = isInReplaced ? undefined : actual;
    // Sequences without a text are kept too, so that each `EMC` closes its own.
    push(this.#marked, {
      text,
      start: this.#page.glyphs.length,
      isReplaced: isInReplaced || text !== undefined,
    });
  }

  #endMarkedContent(): void {
    const { glyphs } = this.#page;
    const { text, start = 0 } = this.#marked.pop() ?? {};
    // `admitActualText` comes last because it adds to the count: sequences without glyphs use up
    // nothing. Beyond the limit the glyphs stay as shown.
    if (!text || start === glyphs.length || !this.#page.admitActualText(text.data)) return;
    // With a start of 40 and 43 glyphs, the last three are taken out and the new ones put in their
    // place.
    const replaced = glyphs.splice(start);
    for (const glyph of replaceText(replaced, text.value.replace(/\s+/g, " "))) glyphs.push(glyph);
  }
}

/** Of what is never closed, only the last entries are kept. */
function push<T>(open: T[], entry: T): void {
  // The oldest entry goes, so the innermost `q` and `BMC` still find their ends; the outermost
  // ends then find nothing and change nothing.
  if (open.length === maxNesting) open.shift();
  open.push(entry);
}
