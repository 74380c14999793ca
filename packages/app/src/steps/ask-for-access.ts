import { FileError, files } from "@paperlon/platform";
import type { DocumentFile } from "@paperlon/viewer/tasks";
import { showPasswordBottomSheet } from "../documents/sheets/password-bottom-sheet.tsx";
import { checkPdf } from "../documents/store/check-pdf.ts";
import { findPassword } from "../documents/store/known-passwords.ts";

/** Why a file can't be read, as far as its user can do something about it. */
const obstacles = ["missing", "denied", "unreachable"] as const;

/** What a tool can work with, or why it can't. */
export type PdfAccess =
  DocumentFile | "refused" | "damaged" | (typeof obstacles)[number] | "unknown";

interface AccessOptions {
  /** The user picks the file among others. */
  isSelecting?: boolean;
}

/**
 * Looks whether a tool can work with a PDF, and asks the user for the password if it has one that
 * didn't open it already. They may go on while a large file is read: `isAwaited` completes when they
 * can be asked, or with false when they don't wait for it any more.
 */
export async function askForAccess(
  path: string,
  isAwaited: () => Promise<boolean>,
  { isSelecting = false }: AccessOptions = {},
): Promise<PdfAccess> {
  const file = await files.readBlob(path).catch((error: FileError) => error);
  if (file instanceof FileError) return obstacles.find((code) => code === file.code) ?? "unknown";
  const known = findPassword(path);
  const condition = await checkPdf(file, known).catch(() => "unknown" as const);
  if (condition === "sound") return { file, password: known };
  if (condition !== "protected") return condition;
  if (!(await isAwaited())) return "refused";
  const password = await showPasswordBottomSheet({
    type: "enter",
    pdfFile: path,
    content: file,
    isSelecting,
  });
  return password ? { file, password } : "refused";
}
