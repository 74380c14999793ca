// ISO 32000-2, Annex A: the operators of content streams.

import { PdfArgumentError } from "../errors.ts";
import type { PdfTransformationMatrix } from "../geometry.ts";
import type { PdfColor } from "../graphics/pdf-color.ts";
import {
  formatNumber,
  type IPdfWriter,
  type PdfName,
  type PdfReference,
  type PdfStream,
  PdfString,
} from "../primitives/index.ts";
import { formatMatrix, formatOperand } from "./number-format.ts";

/** Line ends and joins by their operands; the engine draws with these alone. */
export const PdfLineCap = { flat: 0, round: 1 } as const;
export type PdfLineCap = (typeof PdfLineCap)[keyof typeof PdfLineCap];
export const PdfLineJoin = { miter: 0, round: 1 } as const;
export type PdfLineJoin = (typeof PdfLineJoin)[keyof typeof PdfLineJoin];

/**
 * Appends operators to a content stream, one line each. It keeps no state: whether an operator is needed is the
 * caller's to know. Points count from the top left, y growing down, and are written with y negated.
 */
export class PdfStreamWriter implements IPdfWriter {
  readonly compressionLevel = "none";
  /** A content stream is encrypted as a whole, not string by string. */
  readonly encryption = undefined;
  readonly #stream: PdfStream;

  constructor(stream: PdfStream) {
    this.#stream = stream;
  }

  get length(): number {
    return this.#stream.dataStream.length;
  }

  get position(): number {
    return this.length;
  }

  getReference(): PdfReference {
    throw new PdfArgumentError("A content stream cannot refer to an object.");
  }

  write(value: number | string | Uint8Array): void {
    this.#stream.write(typeof value === "number" ? formatOperand(value) : value);
  }

  clear(): void {
    this.#stream.clearStream();
  }

  writeOperator(operator: string): void {
    this.#stream.write(`${operator}\r\n`);
  }

  writePoint(x: number, y: number): void {
    this.#stream.write(point(x, y));
  }

  writeComment(text: string): void {
    this.writeOperator(`% ${text}`);
  }

  // Graphics state

  saveGraphicsState(): void {
    this.writeOperator("q");
  }

  restoreGraphicsState(): void {
    this.writeOperator("Q");
  }

  modifyCurrentMatrix(matrix: PdfTransformationMatrix): void {
    this.writeOperator(`${formatMatrix(matrix)}cm`);
  }

  setGraphicsState(name: PdfName): void {
    if (name.value === "") {
      throw new PdfArgumentError("dictionary name cannot be empty", { name: "name" });
    }
    this.writeOperator(`${name} gs`);
  }

  setColorSpace(name: PdfName, forStroking: boolean): void {
    this.writeOperator(`${name} ${forStroking ? "CS" : "cs"}`);
  }

  /** Writes nothing for an empty colour. */
  setColorAndSpace(color: PdfColor, forStroking: boolean): void {
    if (!color.isEmpty) this.writeOperator(color.getString(forStroking));
  }

  setLineWidth(width: number): void {
    this.writeOperator(`${formatOperand(width)} w`);
  }

  setLineCap(cap: PdfLineCap): void {
    this.writeOperator(`${cap} J`);
  }

  setLineJoin(join: PdfLineJoin): void {
    this.writeOperator(`${join} j`);
  }

  setMiterLimit(limit: number): void {
    this.writeOperator(`${formatOperand(limit)} M`);
  }

  setLineDashPattern(pattern: readonly number[], phase: number): void {
    this.writeOperator(`[${pattern.map(formatNumber).join(" ")}] ${formatOperand(phase)} d`);
  }

  // Paths

  beginPath(x: number, y: number): void {
    this.writeOperator(`${point(x, y)}m`);
  }

  appendLineSegment(x: number, y: number): void {
    this.writeOperator(`${point(x, y)}l`);
  }

  /** A cubic curve from the current point to (x3, y3). */
  appendBezierSegment(
    x1: number,
    y1: number,
    x2: number,
    y2: number,
    x3: number,
    y3: number,
  ): void {
    this.writeOperator(`${point(x1, y1)}${point(x2, y2)}${point(x3, y3)}c`);
  }

  appendRectangle(x: number, y: number, width: number, height: number): void {
    this.writeOperator(`${point(x, y)}${point(width, height)}re`);
  }

  closePath(): void {
    this.writeOperator("h");
  }

  strokePath(): void {
    this.writeOperator("S");
  }

  closeStrokePath(): void {
    this.writeOperator("s");
  }

  fillPath(evenOdd: boolean): void {
    this.writeOperator(evenOdd ? "f*" : "f");
  }

  closeFillPath(evenOdd: boolean): void {
    this.closePath();
    this.fillPath(evenOdd);
  }

  fillStrokePath(evenOdd: boolean): void {
    this.writeOperator(evenOdd ? "B*" : "B");
  }

  closeFillStrokePath(evenOdd: boolean): void {
    this.writeOperator(evenOdd ? "b*" : "b");
  }

  endPath(): void {
    this.writeOperator("n");
  }

  clipPath(evenOdd: boolean): void {
    this.writeOperator(evenOdd ? "W* n" : "W n");
  }

  /** Paints an image or a form. */
  executeObject(name: PdfName): void {
    this.writeOperator(`${name} Do`);
  }

  // Text

  endText(): void {
    this.writeOperator("ET");
  }

  setFont(name: PdfName, size: number): void {
    this.writeOperator(`${name} ${size.toFixed(2)} Tf`);
  }

  setTextRenderingMode(mode: number): void {
    this.writeOperator(`${formatOperand(mode)} Tr`);
  }

  setTextScaling(percent: number): void {
    this.writeOperator(`${formatOperand(percent)} Tz`);
  }

  setCharacterSpacing(spacing: number): void {
    this.writeOperator(`${formatOperand(spacing)} Tc`);
  }

  setWordSpacing(spacing: number): void {
    this.writeOperator(`${formatOperand(spacing)} Tw`);
  }

  /** Sets where text stands, and how it is turned and scaled. */
  modifyTransformationMatrix(matrix: PdfTransformationMatrix): void {
    this.writeOperator(`${formatMatrix(matrix)}Tm`);
  }

  /** Moves to the next line, or by (x, y) from where the present line begins. */
  startNextLine(): void;
  startNextLine(x: number, y: number): void;
  startNextLine(x?: number, y?: number): void {
    this.writeOperator(x === undefined || y === undefined ? "T*" : `${point(x, y)}Td`);
  }

  /** Bytes go in as they are, already escaped. */
  showNextLineText(text: PdfString | Uint8Array): void {
    if (text instanceof PdfString) {
      text.save(this);
    } else {
      this.write("(");
      this.write(text);
      this.write(")");
    }
    this.writeOperator("'");
  }
}

function point(x: number, y: number): string {
  return `${formatOperand(x)} ${formatOperand(-y)} `;
}
