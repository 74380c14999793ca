import { PdfLineCap, PdfLineJoin, type PdfStreamWriter } from "../content/pdf-stream-writer.ts";
import type { PdfSolidBrush } from "./pdf-brush.ts";
import type { PdfColor } from "./pdf-color.ts";

export type PdfDashStyle = "solid" | "dash" | "dot" | "dashDot" | "dashDotDot" | "custom";

const patterns: Record<Exclude<PdfDashStyle, "custom">, readonly number[]> = {
  solid: [],
  dash: [3, 1],
  dot: [1, 1],
  dashDot: [3, 1, 1, 1],
  dashDotDot: [3, 1, 1, 1, 1, 1],
};

export interface PdfPenOptions {
  /** In points; 1 when absent. */
  readonly width?: number;
  readonly dashStyle?: PdfDashStyle;
  /** In place of the style's own pattern. */
  readonly dashPattern?: readonly number[];
}

/** Says how lines are stroked. */
export class PdfPen {
  color: PdfColor;
  /** In points. */
  width: number;
  /** Lengths of dashes and gaps in turn, in widths of the pen. Setting it keeps the dash style. */
  dashPattern: readonly number[] = patterns.solid;
  /** Whether ends and corners are round, as those of lines drawn by hand. */
  isRound = false;
  #dashStyle: PdfDashStyle = "solid";
  #brush: PdfSolidBrush | undefined;

  constructor(color: PdfColor, { width = 1, dashStyle, dashPattern }: PdfPenOptions = {}) {
    this.color = color;
    this.width = width;
    if (dashStyle) this.dashStyle = dashStyle;
    if (dashPattern) this.dashPattern = dashPattern;
  }

  static fromBrush(brush: PdfSolidBrush, options?: PdfPenOptions): PdfPen {
    const pen = new PdfPen(brush.color, options);
    pen.#brush = brush;
    return pen;
  }

  /** Whether the pen paints nothing. */
  get isEmpty(): boolean {
    return this.color.isEmpty;
  }

  /** A new style brings its pattern; "custom" keeps the present one. */
  get dashStyle(): PdfDashStyle {
    return this.#dashStyle;
  }

  set dashStyle(style: PdfDashStyle) {
    if (style === this.#dashStyle) return;
    this.#dashStyle = style;
    if (style !== "custom") this.dashPattern = patterns[style];
  }

  equals(other: PdfPen): boolean {
    return (
      this.width === other.width &&
      this.isRound === other.isRound &&
      this.#dashStyle === other.#dashStyle &&
      this.dashPattern.length === other.dashPattern.length &&
      this.dashPattern.every((length, index) => length === other.dashPattern[index]) &&
      (this.#brush && other.#brush
        ? this.#brush.equals(other.#brush)
        : this.#brush === other.#brush) &&
      this.color.equals(other.color)
    );
  }

  /** @internal Selects the pen. */
  monitorChanges(writer: PdfStreamWriter): void {
    writer.setLineDashPattern(
      this.dashPattern.map((length) => length * this.width),
      0,
    );
    writer.setLineWidth(this.width);
    writer.setLineJoin(this.isRound ? PdfLineJoin.round : PdfLineJoin.miter);
    writer.setLineCap(this.isRound ? PdfLineCap.round : PdfLineCap.flat);
    writer.setColorAndSpace(this.color, true);
  }
}
