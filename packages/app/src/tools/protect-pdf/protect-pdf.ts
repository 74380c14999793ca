import { PdfDocument, type PdfSecurity, PdfSignatureField } from "@paperlon/engine";
import { type FileInfo, files } from "@paperlon/platform";

export interface ProtectionRequest {
  readonly path: string;
  readonly password: string;
  /** The user knows that the document's digital signature will be lost. */
  readonly losesSignature?: boolean;
}

/** A signature holds only for the file that was signed. */
class SignatureAtRisk extends Error {
  readonly code = "signed";
}

/** Locks a file with a password. One that has a password already stays as it is. */
export function setPasswordPdf(request: ProtectionRequest): Promise<FileInfo> {
  return change(request, undefined, (security) => security.lock(request.password));
}

/** Lets a file open without the password, and takes its limits off where that is the owner's. */
export function removePasswordPdf(request: ProtectionRequest): Promise<FileInfo> {
  return change(request, request.password, (security) => security.unlock());
}

function change(
  { path, losesSignature = false }: ProtectionRequest,
  password: string | undefined,
  act: (security: PdfSecurity) => void,
): Promise<FileInfo> {
  return files.change(path, (inputBytes) => {
    const document = new PdfDocument({ inputBytes, password });
    if (!losesSignature && isSigned(document, inputBytes)) throw new SignatureAtRisk();
    act(document.security);
    return document.save();
  });
}

function isSigned({ form }: PdfDocument, file: Uint8Array): boolean {
  return [...form.fields].some(
    (field) => field instanceof PdfSignatureField && field.signature?.isIn(file),
  );
}
