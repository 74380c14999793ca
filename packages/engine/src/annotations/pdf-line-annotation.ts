// ISO 32000-2, 12.5.6.7: line annotations.

import { type PdfLineCaptionType, readCaptionType } from "./painting/line.ts";
import { type PdfLineEndingStyle, readLineEndings } from "./painting/line-endings.ts";
import { PdfShapeAnnotation } from "./pdf-shape-annotations.ts";

/** What a line is for: to point at something, or to measure it. */
export type PdfLineIntent = "lineArrow" | "lineDimension";

/** A straight line. One that measures stands off from the two points it joins. */
export class PdfLineAnnotation extends PdfShapeAnnotation {
  override get text(): string {
    return super.text;
  }

  override set text(value: string) {
    if (value !== this.text && this.lineCaption) this.lookChanged();
    super.text = value;
  }

  /** How far the line stands off, in points; a negative number stands for the other side. */
  get leaderLine(): number {
    return this.element.getNumber("LL") ?? 0;
  }

  /** How far the lines that lead to it run on beyond it. */
  get leaderLineExt(): number {
    return this.element.getNumber("LLE") ?? 0;
  }

  /** Whether the text is shown along the line. */
  get lineCaption(): boolean {
    return this.element.getBoolean("Cap") ?? false;
  }

  get captionType(): PdfLineCaptionType {
    return readCaptionType(this.element);
  }

  get lineIntent(): PdfLineIntent {
    return this.element.getName("IT") === "LineDimension" ? "lineDimension" : "lineArrow";
  }

  get beginLineStyle(): PdfLineEndingStyle {
    return readLineEndings(this.element)[0];
  }

  get endLineStyle(): PdfLineEndingStyle {
    return readLineEndings(this.element)[1];
  }
}
