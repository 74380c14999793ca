// ISO 32000-2, 9.3 and 9.4.2: text state and text-positioning operators.

import type { ContentOperand } from "../content/content-reader.ts";
import { PdfTransformationMatrix } from "../geometry.ts";
import type { FontStructure } from "./decoding/font-structure.ts";

/** The part of the graphics state that places text, saved and restored as a whole. */
export interface TextState {
  /** From the content's own coordinates to the page's. */
  matrix: PdfTransformationMatrix;
  font: FontStructure | undefined;
  fontSize: number;
  characterSpacing: number;
  wordSpacing: number;
  /**
   * A factor, not the percentage that a file gives: "Tz" with 80 is kept as 0.8.
   */
  horizontalScaling: number;
  leading: number;
  rise: number;
  textMatrix: PdfTransformationMatrix;
  lineMatrix: PdfTransformationMatrix;
}

const { identity } = PdfTransformationMatrix;

export function createTextState(matrix: PdfTransformationMatrix): TextState {
  return {
    matrix,
    font: undefined,
    fontSize: 0,
    characterSpacing: 0,
    wordSpacing: 0,
    horizontalScaling: 1,
    leading: 0,
    rise: 0,
    textMatrix: identity,
    lineMatrix: identity,
  };
}

/** Applies an operator that changes the state and needs nothing else. Others are passed over. */
export function changeTextState(
  state: TextState,
  operator: string,
  operands: readonly ContentOperand[],
): void {
  switch (operator) {
    case "cm":
      // The new matrix comes first in the product, so it acts within the coordinates that were set
      // up before. Operands that give no matrix change nothing.
      state.matrix = (matrixOf(operands) ?? identity).multiply(state.matrix);
      break;
    case "BT":
      state.textMatrix = identity;
      state.lineMatrix = identity;
      break;
    case "Tm":
      // Without a usable matrix the text matrix stays, but the line then begins where the text
      // stands now.
      state.textMatrix = matrixOf(operands) ?? state.textMatrix;
      state.lineMatrix = state.textMatrix;
      break;
    case "TD":
      // The leading is how far lines go down, hence the turned sign: after "0 -14 TD" it is 14,
      // and each "T*" moves by -14 again.
      state.leading = -numberAt(operands, -1);
      moveLine(state, numberAt(operands, -2), numberAt(operands, -1));
      break;
    case "Td":
      moveLine(state, numberAt(operands, -2), numberAt(operands, -1));
      break;
    case "T*":
      startNextLine(state);
      break;
    case "TL":
      state.leading = numberAt(operands, -1);
      break;
    case "Tc":
      state.characterSpacing = numberAt(operands, -1);
      break;
    case "Tw":
      state.wordSpacing = numberAt(operands, -1);
      break;
    case "Tz":
      state.horizontalScaling = numberAt(operands, -1) / 100;
      break;
    case "Ts":
      state.rise = numberAt(operands, -1);
      break;
  }
}

export function startNextLine(state: TextState): void {
  moveLine(state, 0, -state.leading);
}

/**
 * Counts from the start of the present line, not from where its last glyph ended, and drops what
 * advanceText added since.
 */
function moveLine(state: TextState, x: number, y: number): void {
  state.lineMatrix = PdfTransformationMatrix.placing(x, y).multiply(state.lineMatrix);
  state.textMatrix = state.lineMatrix;
}

/** Moves to the right, or up in vertical writing. */
export function advanceText(state: TextState, distance: number): void {
  const move = state.font?.codes.isVertical
    ? PdfTransformationMatrix.placing(0, distance)
    : PdfTransformationMatrix.placing(distance * state.horizontalScaling, 0);
  // The line matrix stays as it was, so that the next line begins below the start of this one.
  state.textMatrix = move.multiply(state.textMatrix);
}

/**
 * A negative index counts from the end, so surplus operands in front do no harm. A missing
 * operand, or one that is no number, counts as 0.
 */
export function numberAt(operands: readonly ContentOperand[], index: number): number {
  const operand = operands.at(index);
  return typeof operand === "number" ? operand : 0;
}

/**
 * Takes the last six operands and drops what is no number among them, so fewer than six may be
 * handed on.
 */
function matrixOf(operands: readonly ContentOperand[]): PdfTransformationMatrix | undefined {
  const numbers = operands.slice(-6).filter((operand) => typeof operand === "number");
  return PdfTransformationMatrix.fromNumbers(numbers);
}
