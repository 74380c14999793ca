import { files } from "@paperlon/platform";
import { findCondition, type PdfCondition } from "../documents/store/pdf-condition.ts";

/** Finds out whether a tool can work with a file, and whether it takes a password for that. */
export async function checkPdf(path: string): Promise<PdfCondition | "unreadable"> {
  const inputBytes = await files.read(path).catch(() => undefined);
  return inputBytes ? findCondition(inputBytes) : "unreadable";
}
