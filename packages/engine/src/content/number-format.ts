import type { PdfTransformationMatrix } from "../geometry.ts";

/** A number as an operand of a drawing operator: two decimals, none for a whole number. */
export function formatOperand(value: number): string {
  const text = value.toFixed(2);
  return text.endsWith(".00") ? text.slice(0, -3) : text;
}

/** The operands of "cm" and "Tm", each with a blank behind it. */
export function formatMatrix({ elements }: PdfTransformationMatrix): string {
  return elements.map((element) => `${formatMatrixElement(element)} `).join("");
}

/** A number of a matrix. It multiplies all that is drawn, so it gets up to six decimals where two would round it. */
function formatMatrixElement(value: number): string {
  const text = formatOperand(value);
  return Math.abs(Number(text) - value) <= 1e-6 ? text : value.toFixed(6).replace(/0+$/, "");
}
