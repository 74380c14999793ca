// ISO 32000-2, 9.3 and 9.4: text state and text objects.

import { type ContentOperand, ContentReader } from "../content/content-reader.ts";
import { PdfTransformationMatrix } from "../geometry.ts";
import {
  maxFormDepth,
  maxNesting,
  maxPageContentBytes,
  maxPageFonts,
  maxPageGlyphs,
  maxPageMapBytes,
  maxPageOperators,
} from "../limits.ts";
import type { PdfPage } from "../pages/pdf-page.ts";
import {
  PdfDictionary,
  PdfName,
  PdfNumber,
  PdfStream,
  type PdfString,
} from "../primitives/index.ts";
import { replaceText } from "./actual-text.ts";
import { FontStructure } from "./decoding/font-structure.ts";
import { GlyphRun, type PlacedGlyph } from "./placed-glyph.ts";
import { leaveOutCopies } from "./repeated-glyphs.ts";

/** The glyphs of a page in the order in which its content shows them. Nothing in the document changes. */
export function readPageGlyphs(page: PdfPage): readonly PlacedGlyph[] {
  const { helper } = page;
  const resources = helper.dictionary.getValue("Resources");
  const walk = new TextWalk(helper.fromNative);
  walk.read(
    helper.combineContent(maxPageContentBytes).subarray(0, maxPageContentBytes),
    resources instanceof PdfDictionary ? resources : new PdfDictionary(),
  );
  return leaveOutCopies(walk.glyphs);
}

/** What the shortest content counts as: to begin with it takes time too. */
const minContentBytes = 4096;

/** A character for each glyph, in two bytes: any number of sequences may have the same long text. */
const maxActualTextBytes = 2 * maxPageGlyphs;

/** Forms that show no text, such as drawings that all pages share, with the data that they had. */
const silentForms = new WeakMap<PdfStream, Uint8Array>();

/** The part of the graphics state that places text, saved and restored as a whole. */
interface TextState {
  /** From the content's own coordinates to the page's. */
  matrix: PdfTransformationMatrix;
  font: FontStructure | undefined;
  fontSize: number;
  characterSpacing: number;
  wordSpacing: number;
  horizontalScaling: number;
  leading: number;
  rise: number;
  textMatrix: PdfTransformationMatrix;
  lineMatrix: PdfTransformationMatrix;
}

/** A marked-content sequence that is open. */
interface MarkedContent {
  /** Stands for all that the sequence shows. */
  readonly text: PdfString | undefined;
  readonly start: number;
  /** Whether this sequence or one around it has such a text. */
  readonly isReplaced: boolean;
}

/** What belongs to the content of one page or form, and ends with it. */
interface OpenContent {
  state: TextState;
  readonly saved: TextState[];
  readonly marked: MarkedContent[];
  readonly resources: PdfDictionary;
  /** By their names in the resources. */
  readonly fonts: Map<string, FontStructure>;
}

const { identity } = PdfTransformationMatrix;

/** Follows the content of a page, and of the forms on it, as far as it places text. */
class TextWalk {
  readonly glyphs: PlacedGlyph[] = [];
  #content: OpenContent;
  readonly #knownFonts = new Set<PdfDictionary>();
  #fontMapBytes = 0;
  readonly #openForms = new Set<PdfStream>();
  #contentBytes = 0;
  #operators = 0;
  #shownStrings = 0;
  #actualTextBytes = 0;

  constructor(matrix: PdfTransformationMatrix) {
    this.#content = open(new PdfDictionary(), {
      matrix,
      font: undefined,
      fontSize: 0,
      characterSpacing: 0,
      wordSpacing: 0,
      horizontalScaling: 1,
      leading: 0,
      rise: 0,
      textMatrix: identity,
      lineMatrix: identity,
    });
  }

  /** Whether the page has more than is read of it. */
  get #isFull(): boolean {
    return (
      this.glyphs.length >= maxPageGlyphs ||
      this.#operators >= maxPageOperators ||
      this.#contentBytes >= maxPageContentBytes
    );
  }

  read(data: Uint8Array, resources: PdfDictionary): void {
    if (this.#isFull) return;
    this.#contentBytes += Math.max(data.length, minContentBytes);
    const outer = this.#content;
    this.#content = open(resources, outer.state);
    const reader = new ContentReader(data);
    for (let operator = reader.next(); operator !== undefined; operator = reader.next()) {
      if (this.glyphs.length >= maxPageGlyphs || ++this.#operators > maxPageOperators) break;
      this.#apply(operator, reader.operands);
    }
    while (this.#content.marked.length > 0) this.#endMarkedContent();
    this.#content = outer;
  }

  #apply(operator: string, operands: readonly ContentOperand[]): void {
    const { state } = this.#content;
    switch (operator) {
      case "q":
        push(this.#content.saved, { ...state });
        break;
      case "Q":
        this.#content.state = this.#content.saved.pop() ?? state;
        break;
      case "cm":
        state.matrix = (matrixOf(operands) ?? identity).multiply(state.matrix);
        break;
      case "BT":
        state.textMatrix = identity;
        state.lineMatrix = identity;
        break;
      case "Tm":
        state.textMatrix = matrixOf(operands) ?? state.textMatrix;
        state.lineMatrix = state.textMatrix;
        break;
      case "TD":
        state.leading = -numberAt(operands, -1);
        this.#moveLine(numberAt(operands, -2), numberAt(operands, -1));
        break;
      case "Td":
        this.#moveLine(numberAt(operands, -2), numberAt(operands, -1));
        break;
      case "T*":
        this.#moveLine(0, -state.leading);
        break;
      case "TL":
        state.leading = numberAt(operands, -1);
        break;
      case "Tc":
        state.characterSpacing = numberAt(operands, -1);
        break;
      case "Tw":
        state.wordSpacing = numberAt(operands, -1);
        break;
      case "Tz":
        state.horizontalScaling = numberAt(operands, -1) / 100;
        break;
      case "Ts":
        state.rise = numberAt(operands, -1);
        break;
      case "Tf":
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
        this.#moveLine(0, -state.leading);
        this.#show(operands.at(-1));
        break;
      case "'":
        this.#moveLine(0, -state.leading);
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
    }
  }

  #moveLine(x: number, y: number): void {
    const { state } = this.#content;
    state.lineMatrix = PdfTransformationMatrix.placing(x, y).multiply(state.lineMatrix);
    state.textMatrix = state.lineMatrix;
  }

  #findFont(name: ContentOperand | undefined): FontStructure | undefined {
    if (!(name instanceof PdfName)) return this.#content.state.font;
    let font = this.#content.fonts.get(name.value);
    if (!font) {
      font = this.#readFont(this.#content.resources.getDictionary("Font")?.getDictionary(name));
      this.#content.fonts.set(name.value, font);
    }
    return font;
  }

  #readFont(dictionary = unknownFont): FontStructure {
    if (!this.#knownFonts.has(dictionary)) {
      const isFull = this.#knownFonts.size >= maxPageFonts || this.#fontMapBytes > maxPageMapBytes;
      if (isFull) return FontStructure.of(unknownFont);
      this.#knownFonts.add(dictionary);
      this.#fontMapBytes += FontStructure.of(dictionary).mapSize;
    }
    return FontStructure.of(dictionary);
  }

  /** Of the many parameters that a name can stand for, the font places text. */
  #setParameters(name: ContentOperand | undefined): void {
    if (!(name instanceof PdfName)) return;
    const parameters = this.#content.resources.getDictionary("ExtGState")?.getDictionary(name);
    const font = parameters?.getArray("Font");
    const [dictionary, size] = [font?.resolve(0), font?.resolve(1)];
    if (!(dictionary instanceof PdfDictionary && size instanceof PdfNumber)) return;
    this.#content.state.font = this.#readFont(dictionary);
    this.#content.state.fontSize = size.value;
  }

  #showAll(items: ContentOperand | undefined): void {
    for (const item of Array.isArray(items) ? items : [items]) {
      if (typeof item === "number") this.#advance((-item / 1000) * this.#content.state.fontSize);
      else this.#show(item);
    }
  }

  /** Moves to the right, or up in vertical writing. */
  #advance(distance: number): void {
    const { state } = this.#content;
    const move = state.font?.codes.isVertical
      ? PdfTransformationMatrix.placing(0, distance)
      : PdfTransformationMatrix.placing(distance * state.horizontalScaling, 0);
    state.textMatrix = move.multiply(state.textMatrix);
  }

  #show(string: ContentOperand | undefined): void {
    this.#shownStrings++;
    const { font, fontSize, horizontalScaling, rise, textMatrix, matrix } = this.#content.state;
    if (!(string instanceof Uint8Array && string.length > 0) || !font || fontSize === 0) return;
    const size = fontSize * font.codes.scale;
    const letter = font.codes.isVertical
      ? new PdfTransformationMatrix(0, -size, size * horizontalScaling, 0, 0, rise)
      : new PdfTransformationMatrix(size * horizontalScaling, 0, 0, size, 0, rise);
    // Vertical writing leads down, and what the file puts between its letters still leads up.
    const forward = font.codes.isVertical ? -1 : 1;
    const letterSpacing = (forward * this.#content.state.characterSpacing) / size;
    const toPage = letter.multiply(textMatrix).multiply(matrix);
    if (!toPage.elements.every(Number.isFinite)) return;
    const run = new GlyphRun(font, toPage, letterSpacing);
    const { a, b, c, d, e, f } = toPage;
    const wordSpacing = (forward * this.#content.state.wordSpacing) / size;
    let distance = 0;
    const shown = string.subarray(0, maxPageGlyphs - this.glyphs.length);
    for (const { text, width, advance, isSpace, offset } of font.decode(shown)) {
      const along = distance + (offset?.along ?? 0);
      const across = offset?.across ?? 0;
      const [x, y] = [e + a * along + c * across, f + b * along + d * across];
      this.glyphs.push({ text, run, x, y, width });
      distance += advance + letterSpacing + (isSpace ? wordSpacing : 0);
    }
    this.#advance(forward * distance * size);
  }

  #drawForm(name: ContentOperand | undefined): void {
    if (!(name instanceof PdfName)) return;
    const form = this.#content.resources.getDictionary("XObject")?.resolve(name);
    if (!(form instanceof PdfStream) || form.getName("Subtype") !== "Form") return;
    if (this.#isFull || this.#openForms.has(form) || this.#openForms.size >= maxFormDepth) return;
    if (silentForms.get(form) === form.dataStream) return;
    const shownBefore = this.#shownStrings;
    const { matrix } = this.#content.state;
    const own = PdfTransformationMatrix.fromNumbers(form.getArray("Matrix")?.toNumbers(6));
    this.#openForms.add(form);
    this.#content.state.matrix = (own ?? identity).multiply(matrix);
    const resources = form.getDictionary("Resources");
    this.read(form.getReadableData(), resources ?? this.#content.resources);
    this.#content.state.matrix = matrix;
    this.#openForms.delete(form);
    // Without resources of its own it may show text on another page.
    const isWhole = resources && this.#openForms.size === 0 && !this.#isFull;
    if (isWhole && this.#shownStrings === shownBefore) silentForms.set(form, form.dataStream);
  }

  #beginMarkedContent(properties: ContentOperand | undefined): void {
    const entries =
      properties instanceof PdfName
        ? this.#content.resources.getDictionary("Properties")?.getDictionary(properties)
        : properties;
    const actual = entries instanceof PdfDictionary ? entries.getString("ActualText") : undefined;
    const isInReplaced = this.#content.marked.at(-1)?.isReplaced ?? false;
    const text = isInReplaced ? undefined : actual;
    push(this.#content.marked, {
      text,
      start: this.glyphs.length,
      isReplaced: isInReplaced || text !== undefined,
    });
  }

  #endMarkedContent(): void {
    const { text, start = 0 } = this.#content.marked.pop() ?? {};
    if (!text || start === this.glyphs.length) return;
    this.#actualTextBytes += text.data.length;
    if (this.#actualTextBytes > maxActualTextBytes) return;
    const glyphs = this.glyphs.splice(start);
    for (const glyph of replaceText(glyphs, text.value.replace(/\s+/g, " "))) {
      this.glyphs.push(glyph);
    }
  }
}

function open(resources: PdfDictionary, state: TextState): OpenContent {
  return { state: { ...state }, saved: [], marked: [], resources, fonts: new Map() };
}

/** A font that the resources lack is drawn like Helvetica. */
const unknownFont = new PdfDictionary();
unknownFont.setName("Encoding", "WinAnsiEncoding");

function numberAt(operands: readonly ContentOperand[], index: number): number {
  const operand = operands.at(index);
  return typeof operand === "number" ? operand : 0;
}

function matrixOf(operands: readonly ContentOperand[]): PdfTransformationMatrix | undefined {
  const numbers = operands.slice(-6).filter((operand) => typeof operand === "number");
  return PdfTransformationMatrix.fromNumbers(numbers);
}

/** Of what is never closed, only the last entries are kept. */
function push<T>(open: T[], entry: T): void {
  if (open.length === maxNesting) open.shift();
  open.push(entry);
}
