import { PdfDocument } from "@paperlon/engine";
import { type FileInfo, files } from "@paperlon/platform";

export interface ProtectionRequest {
  readonly path: string;
  readonly password: string;
}

/** Locks a file with a password. One that has a password already stays as it is. */
export function setPasswordPdf({ path, password }: ProtectionRequest): Promise<FileInfo> {
  return files.change(path, (inputBytes) => {
    const document = new PdfDocument({ inputBytes });
    document.security.lock(password);
    return document.save();
  });
}

/** Lets a file open without the password, and takes its limits off where that is the owner's. */
export function removePasswordPdf({ path, password }: ProtectionRequest): Promise<FileInfo> {
  return files.change(path, (inputBytes) => {
    const document = new PdfDocument({ inputBytes, password });
    document.security.unlock();
    return document.save();
  });
}
