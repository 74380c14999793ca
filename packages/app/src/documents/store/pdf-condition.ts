import { PdfArgumentError, PdfDocument } from "@paperlon/engine";

export type PdfCondition = "sound" | "protected" | "damaged";

/** Tells whether a PDF opens, and if not, whether that is for want of the right password. */
export function findCondition(inputBytes: Uint8Array, password?: string): PdfCondition {
  try {
    new PdfDocument({ inputBytes, password }).dispose();
    return "sound";
  } catch (error) {
    const isProtected = error instanceof PdfArgumentError && error.code === "password";
    return isProtected ? "protected" : "damaged";
  }
}
