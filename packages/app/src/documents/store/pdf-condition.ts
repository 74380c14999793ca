import { PdfArgumentError, PdfDocument } from "@paperlon/engine";

export type PdfCondition = "sound" | "protected" | "damaged";

export interface PdfToOpen {
  readonly file: Blob;
  readonly password?: string | undefined;
}

/** Tells whether a PDF opens, and if not, whether that is for want of the right password. */
export async function findCondition({ file, password }: PdfToOpen): Promise<PdfCondition> {
  const inputBytes = new Uint8Array(await file.arrayBuffer());
  try {
    new PdfDocument({ inputBytes, password }).dispose();
    return "sound";
  } catch (error) {
    const isProtected = error instanceof PdfArgumentError && error.code === "password";
    return isProtected ? "protected" : "damaged";
  }
}
