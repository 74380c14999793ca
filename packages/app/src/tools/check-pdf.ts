import { PdfArgumentError, PdfDocument } from "@paperlon/engine";
import { files } from "@paperlon/platform";

export type PdfCondition = "sound" | "protected" | "damaged" | "unreadable";

/** Finds out whether a tool can work with a file, and whether it takes a password for that. */
export async function checkPdf(path: string): Promise<PdfCondition> {
  const inputBytes = await files.read(path).catch(() => undefined);
  if (!inputBytes) return "unreadable";
  try {
    new PdfDocument({ inputBytes }).dispose();
    return "sound";
  } catch (error) {
    const isProtected = error instanceof PdfArgumentError && error.message.includes("password");
    return isProtected ? "protected" : "damaged";
  }
}
