import {
  type PdfPageRotateAngle,
  PdfPath,
  PdfRectangle,
  PdfTransformationMatrix,
  toDegrees,
} from "@paperlon/engine";
import type { DrawingRecord } from "./document-drawings.ts";
import type { DrawnStroke } from "./drawing.ts";

type Look = DrawingRecord["look"];

/** Leads from a text or picture to the page that it stands on. */
export function findPlace(
  { position, angle, width, height }: Exclude<Look, DrawnStroke>,
  rotation: PdfPageRotateAngle,
): PdfTransformationMatrix {
  return PdfTransformationMatrix.placing(-width / 2, -height / 2)
    .multiply(PdfTransformationMatrix.rotation(angle))
    .multiply(PdfTransformationMatrix.placing(width / 2, height / 2))
    .multiply(PdfTransformationMatrix.quarterTurn(-toDegrees(rotation)))
    .multiply(PdfTransformationMatrix.placing(position.x, position.y));
}

/** All that a drawing may cover of its page: letters can reach beyond their lines. */
export function findBounds(look: Look, rotation: PdfPageRotateAngle): PdfRectangle {
  if (look.type === "stroke") {
    return PdfPath.fromData(look.path)
      .getBounds()
      .inset(-look.lineWidth / 2);
  }
  const box = new PdfRectangle(0, 0, look.width, look.height);
  const reach = look.type === "text" ? look.fontSize / 2 : 0;
  return findPlace(look, rotation).transformBounds(box.inset(-reach));
}
