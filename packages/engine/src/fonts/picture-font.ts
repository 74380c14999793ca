// ISO 32000-2, 9.6: Type 3 fonts.

import { formatMatrix, formatOperand } from "../content/number-format.ts";
import { PdfRectangle, PdfTransformationMatrix } from "../geometry.ts";
import {
  createColorImage,
  createStencil,
  hasColors,
  type PdfPixels,
} from "../graphics/images/pixel-image.ts";
import {
  PdfArray,
  PdfDictionary,
  PdfName,
  PdfNumber,
  PdfReferenceHolder,
  PdfStream,
} from "../primitives/index.ts";
import { PdfFont } from "./font.ts";
import { FontDictionary } from "./font-dictionary.ts";
import { PdfFontMetrics } from "./font-metrics.ts";
import { splitLetters } from "./split-letters.ts";
import { createToUnicodeMap } from "./to-unicode-map.ts";

/** Letters as pixels. Those that are black get the text's colour. */
export interface PdfLetterPicture {
  readonly pixels: PdfPixels;
  /** Its place, from where the letters begin on their baseline, y growing down, in sizes of the font. */
  readonly bounds: Pick<PdfRectangle, "x" | "y" | "width" | "height">;
}

/** Letters that something else than a font draws. */
export interface PdfDrawnLetters {
  /** How far they lead to what follows, in sizes of the font. */
  readonly width: number;
  /** Called once the letters are to be seen somewhere; undefined when there is nothing to see. */
  paint(): PdfLetterPicture | undefined;
}

/** The first code is above that of the space, which readers may widen. */
const firstCode = 0x21;
const codeCount = 0x100 - firstCode;

interface Glyph {
  readonly code: number;
  readonly drawn: PdfDrawnLetters;
}

/** A font made of pictures, so that what they show can be found, marked and copied like other text. */
export class PictureFont extends PdfFont {
  readonly #glyphs = new Map<string, Glyph>();
  /** The letters that were shown so far, by their codes. */
  readonly #shown = new Map<number, string>();
  readonly #widths = new Array<number>(codeCount).fill(0);
  readonly #procedures = new PdfDictionary();
  readonly #images = new PdfDictionary();
  readonly #toUnicode = new PdfStream();
  /** In thousandths of the size, y growing up. */
  #box = new PdfRectangle(0, -200, 1000, 1000);

  constructor() {
    super();
    const names = Array.from({ length: codeCount }, (_, index) => nameOf(firstCode + index));
    const encoding = new PdfDictionary();
    encoding.setArray("Differences", [new PdfNumber(firstCode), ...names]);
    const resources = new PdfDictionary();
    resources.addItems("XObject", this.#images);
    const font = new FontDictionary();
    font.setName("Type", "Font");
    font.setName("Subtype", "Type3");
    font.setArray("FontMatrix", [0.001, 0, 0, 0.001, 0, 0]);
    font.setNumber("FirstChar", firstCode);
    font.setNumber("LastChar", 0xff);
    font.addItems("Encoding", encoding);
    font.addItems("CharProcs", this.#procedures);
    font.addItems("Resources", resources);
    font.addItems("ToUnicode", new PdfReferenceHolder(this.#toUnicode));
    font.finalSaveHooks.push(() => this.#updateTables());
    this.helper.fontInternals = font;
    this.helper.metrics = new PdfFontMetrics();
  }

  get isFull(): boolean {
    return this.#glyphs.size === codeCount;
  }

  has(letters: string): boolean {
    return this.#glyphs.has(letters);
  }

  add(letters: string, drawn: PdfDrawnLetters): void {
    this.#glyphs.set(letters, { code: firstCode + this.#glyphs.size, drawn });
  }

  override hasCharacter(code: number): boolean {
    return this.has(String.fromCodePoint(code));
  }

  /** Who draws the letters joins them too. */
  override prepareText(text: string): string {
    return text;
  }

  override getTextWidth(text: string, start: number, end: number): number {
    return splitLetters(text.slice(start, end)).reduce(
      (width, letters) => width + 1000 * this.#glyphs.get(letters)!.drawn.width,
      0,
    );
  }

  override encodeText(text: string): Uint8Array {
    return Uint8Array.from(splitLetters(text), (letters) => {
      const glyph = this.#glyphs.get(letters)!;
      if (!this.#shown.has(glyph.code)) this.#show(letters, glyph);
      return glyph.code;
    });
  }

  #show(letters: string, { code, drawn }: Glyph): void {
    this.#shown.set(code, letters);
    this.#widths[code - firstCode] = 1000 * drawn.width;
    const procedure = new PdfStream();
    procedure.write(this.#draw(code, drawn));
    this.#procedures.addItems(nameOf(code), new PdfReferenceHolder(procedure));
    this.element.modify();
  }

  /** What depends on all letters is made at each save. */
  #updateTables(): void {
    this.element.setArray("Widths", this.#widths);
    this.element.addItems("FontBBox", PdfArray.fromRectangle(this.#box));
    const texts = [...this.#shown].sort(([a], [b]) => a - b);
    this.#toUnicode.clearStream();
    this.#toUnicode.write(createToUnicodeMap(texts, 1));
  }

  /** The operators that show a glyph. */
  #draw(code: number, drawn: PdfDrawnLetters): string {
    const advance = `${formatOperand(1000 * drawn.width)} 0`;
    const picture = drawn.paint();
    if (!picture) return `${advance} d0`;
    const { x, y, width, height } = picture.bounds;
    const place = PdfTransformationMatrix.placing(x, -(y + height), width, height);
    const matrix = place.multiply(PdfTransformationMatrix.placing(0, 0, 1000, 1000));
    const box = matrix.transformBounds(new PdfRectangle(0, 0, 1, 1));
    this.#box = this.#box.union(box);
    const isColored = hasColors(picture.pixels);
    const image = isColored ? createColorImage(picture.pixels) : createStencil(picture.pixels);
    this.#images.addItems(nameOf(code), new PdfReferenceHolder(image));
    const corners = [box.x, box.y, box.right, box.maxY].map(formatOperand).join(" ");
    const start = isColored ? `${advance} d0` : `${advance} ${corners} d1`;
    return `${start}\nq ${formatMatrix(matrix)}cm ${nameOf(code)} Do Q`;
  }
}

const nameOf = (code: number) => new PdfName(`g${code}`);
