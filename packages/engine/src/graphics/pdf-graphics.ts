import type { PdfFont } from "../fonts/font.ts";
import { type PdfPoint, PdfRectangle, type PdfSize, PdfTransformationMatrix } from "../geometry.ts";
import type { IPdfWrapper } from "../primitives/index.ts";
import { constructArcPath } from "./bezier-arc.ts";
import { drawString, type PdfTextOptions } from "./draw-string.ts";
import type { PdfBitmap } from "./images/pdf-bitmap.ts";
import type { PdfBrush } from "./pdf-brush.ts";
import { type PdfCanvas, PdfGraphicsHelper } from "./pdf-graphics-helper.ts";
import type { PdfGraphicsState } from "./pdf-graphics-state.ts";
import type { PdfFillMode, PdfPath } from "./pdf-path.ts";
import type { PdfPen } from "./pdf-pen.ts";
import type { PdfTemplate } from "./pdf-template.ts";
import type { PdfBlendMode } from "./pdf-transparency.ts";
import { slant } from "./show-text.ts";

/** A shape is stroked with the pen and filled with the brush; either may be absent. */
export interface PdfShapeTools {
  readonly pen?: PdfPen;
  readonly brush?: PdfBrush;
}

/** What a drawn picture or template may use besides lines and areas. */
const procedureSets = ["ImageB", "ImageC", "ImageI", "Text"];

/** Draws on a page or a template, in points from the top left corner inside of the margins, y growing down. */
export class PdfGraphics {
  /** @internal */
  readonly helper: PdfGraphicsHelper;

  /** @internal */
  constructor(canvas: PdfCanvas) {
    this.helper = new PdfGraphicsHelper(canvas);
  }

  /** The space for drawing. */
  get clientSize(): PdfSize {
    return this.helper.clipBounds.size;
  }

  save(): PdfGraphicsState {
    return this.helper.save();
  }

  /** Goes back to the state that was saved last, or to the given one and undoes all saved after it. */
  restore(state?: PdfGraphicsState): void {
    this.helper.restore(state);
  }

  translateTransform(offsetX: number, offsetY: number): void {
    this.helper.translate(offsetX, offsetY);
  }

  /** Turns what follows clockwise, in degrees. */
  rotateTransform(angle: number): void {
    this.helper.writer.modifyCurrentMatrix(PdfTransformationMatrix.rotation(-angle));
  }

  /** Places what follows as a matrix says, y growing down. */
  transform({ a, b, c, d, e, f }: PdfTransformationMatrix): void {
    this.helper.writer.modifyCurrentMatrix(new PdfTransformationMatrix(a, -b, -c, d, e, -f));
  }

  /** Slants what follows the way italic letters lean. */
  skewTransform(): void {
    this.helper.writer.modifyCurrentMatrix(slant);
  }

  /** Limits what follows to a rectangle, until an earlier state is restored. */
  setClip(bounds: PdfRectangle, mode: PdfFillMode = "winding"): void {
    const { writer } = this.helper;
    writer.appendRectangle(bounds.x, bounds.y, bounds.width, bounds.height);
    writer.clipPath(mode === "alternate");
  }

  /** Sets the opacity of what follows, from 0 to 1, and how it mixes with what lies below. */
  setTransparency(alpha: number, mode: PdfBlendMode = "normal"): void {
    this.helper.applyTransparency({ mode, stroke: alpha, fill: alpha });
  }

  drawLine(pen: PdfPen, from: PdfPoint, to: PdfPoint): void {
    const { helper } = this;
    helper.stateControl({ pen });
    helper.writer.beginPath(from.x, from.y);
    helper.writer.appendLineSegment(to.x, to.y);
    helper.writer.strokePath();
  }

  drawRectangle(bounds: PdfRectangle, tools: PdfShapeTools): void {
    const { helper } = this;
    helper.stateControl(tools);
    helper.writer.appendRectangle(bounds.x, bounds.y, bounds.width, bounds.height);
    helper.drawPath(tools, false);
  }

  /** The ellipse that fits into the bounds. */
  drawEllipse(bounds: PdfRectangle, tools: PdfShapeTools): void {
    const { helper } = this;
    helper.stateControl(tools);
    constructArcPath(helper.writer, bounds, 0, 360);
    helper.drawPath(tools, true);
  }

  /** A part of the ellipse that fits into the bounds; angles in degrees, clockwise from the right. */
  drawArc(bounds: PdfRectangle, startAngle: number, sweepAngle: number, pen: PdfPen): void {
    if (sweepAngle === 0) return;
    const { helper } = this;
    helper.stateControl({ pen });
    constructArcPath(helper.writer, bounds, startAngle, sweepAngle);
    helper.drawPath({ pen }, false);
  }

  drawPolygon(points: readonly PdfPoint[], tools: PdfShapeTools): void {
    const [first, ...others] = points;
    if (!first) return;
    const { helper } = this;
    helper.stateControl(tools);
    helper.writer.beginPath(first.x, first.y);
    for (const { x, y } of others) helper.writer.appendLineSegment(x, y);
    helper.drawPath(tools, true);
  }

  drawPath(path: PdfPath, tools: PdfShapeTools): void {
    const { helper } = this;
    helper.stateControl(tools);
    path.buildUpPath(helper.writer);
    helper.drawPath(tools, false);
  }

  /**
   * Draws a text in the bounds, in as many lines as it takes and as fit in. Throws where a `PdfStandardFont` lacks a
   * letter; a `PdfFontStack` takes any text.
   */
  drawString(text: string, font: PdfFont, options?: PdfTextOptions): void {
    drawString(this, text, font, options);
  }

  /** Fills the bounds with a picture, upright; empty bounds give it its own size at 96 pixels an inch. */
  drawImage(image: PdfBitmap, bounds: PdfRectangle): void {
    const { helper } = this;
    const { x, y } = bounds;
    const hasSize = bounds.width > 0 || bounds.height > 0;
    const width = hasSize ? bounds.width : image.width * 0.75;
    const height = hasSize ? bounds.height : image.height * 0.75;
    const placed = {
      0: new PdfRectangle(x, y, width, height),
      90: new PdfRectangle(0, -width, height, width),
      180: new PdfRectangle(-width, -height, width, height),
      270: new PdfRectangle(-height, 0, height, width),
    }[image.rotation];
    const state = helper.save();
    if (image.rotation !== 0) {
      this.translateTransform(x, y);
      this.rotateTransform(image.rotation);
    }
    const [left, scaleX] = image.isMirrored
      ? [placed.right, -placed.width]
      : [placed.x, placed.width];
    this.#paint(
      image,
      PdfTransformationMatrix.placing(left, -placed.bottom, scaleX, placed.height),
    );
    helper.restore(state);
  }

  /** Draws a template with its top left corner at the location, at the given size or at its own. */
  drawPdfTemplate(template: PdfTemplate, location: PdfPoint, size = template.size): void {
    const { helper } = this;
    const matrix = PdfTransformationMatrix.placing(
      location.x,
      -(location.y + size.height),
      template.size.width > 0 ? size.width / template.size.width : 1,
      template.size.height > 0 ? size.height / template.size.height : 1,
    );
    const state = helper.save();
    this.#paint(template.contentFor(helper.page?.helper.document), matrix);
    helper.restore(state);
  }

  #paint(object: IPdfWrapper, matrix: PdfTransformationMatrix): void {
    const { writer, resources } = this.helper;
    this.helper.selectOpacity({});
    writer.modifyCurrentMatrix(matrix);
    writer.executeObject(resources.nameOf(object));
    for (const name of procedureSets) resources.requireProcset(name);
  }
}
