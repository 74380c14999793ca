import { formatMatrixElement } from "./number-format.ts";

const radians = (degrees: number) => (degrees * Math.PI) / 180;

/** Maps (x, y) to (a x + c y + e, b x + d y + f); starts as the identity. */
export class PdfTransformationMatrix {
  /** The numbers a to f, as PDF orders them. */
  elements: [a: number, b: number, c: number, d: number, e: number, f: number] = [1, 0, 0, 1, 0, 0];

  /** Applies `other` after what the matrix does already. */
  multiply(other: PdfTransformationMatrix): void {
    const [a, b, c, d, e, f] = this.elements;
    const [oa, ob, oc, od, oe, of] = other.elements;
    this.elements = [
      a * oa + b * oc,
      a * ob + b * od,
      c * oa + d * oc,
      c * ob + d * od,
      e * oa + f * oc + oe,
      e * ob + f * od + of,
    ];
  }

  /** Replaces the translation. */
  translate(x: number, y: number): void {
    this.elements[4] = x;
    this.elements[5] = y;
  }

  /** Replaces the scale. */
  scale(x: number, y: number): void {
    this.elements[0] = x;
    this.elements[3] = y;
  }

  /** Replaces scale and skew by a rotation, in degrees. */
  rotate(angle: number): void {
    const turn = Number(radians(angle).toExponential(9));
    const cos = Math.cos(turn);
    const sin = Math.sin(turn);
    this.elements.splice(0, 4, cos, sin, -sin, cos);
  }

  /** Adds a skew of both axes, in degrees. */
  skew(angleX: number, angleY: number): void {
    const other = new PdfTransformationMatrix();
    other.elements = [1, Math.tan(radians(angleX)), Math.tan(radians(angleY)), 1, 0, 0];
    this.multiply(other);
  }

  /** The operands of "cm" and "Tm", each with a blank behind it. */
  getString(): string {
    return this.elements.map((element) => `${formatMatrixElement(element)} `).join("");
  }
}
