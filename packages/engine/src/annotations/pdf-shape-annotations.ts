import type { PdfColor } from "../graphics/pdf-color.ts";
import { PdfAnnotation } from "./pdf-annotation.ts";

/** A shape, or a line whose endings are shapes, drawn with the annotation's border. */
export abstract class PdfShapeAnnotation extends PdfAnnotation {
  /** What fills the shape; an empty colour where nothing does. */
  get innerColor(): PdfColor {
    return this.getColor("IC");
  }

  set innerColor(value: PdfColor) {
    this.setColor("IC", value);
  }
}

export class PdfRectangleAnnotation extends PdfShapeAnnotation {}

export class PdfEllipseAnnotation extends PdfShapeAnnotation {}

export class PdfPolygonAnnotation extends PdfShapeAnnotation {}
