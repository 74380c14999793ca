// ISO 32000-2, 12.5.6.12: rubber stamp annotations.

import { type PdfPoint, PdfRectangle } from "../geometry.ts";
import type { PdfTemplate } from "../graphics/pdf-template.ts";
import { createSource, PdfAnnotation } from "./pdf-annotation.ts";

/** Lays what is drawn on a template on top of all that lies on a page. It can't be moved by accident. */
export class PdfStampAnnotation extends PdfAnnotation {
  constructor(template: PdfTemplate, { x, y }: PdfPoint) {
    super(createSource("Stamp"));
    const { width, height } = template.size;
    this.bounds = new PdfRectangle(x, y, width, height);
    this.appearance.normal = template;
    this.annotationFlags = ["print", "readOnly", "locked"];
  }
}
