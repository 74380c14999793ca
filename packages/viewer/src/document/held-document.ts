import { PdfDocument } from "@paperlon/engine";

/** A PDF file as it was read, and the password that opens it. */
export interface DocumentFile {
  readonly file: Blob;
  readonly password?: string | undefined;
}

export async function readDocument({ file, password }: DocumentFile): Promise<PdfDocument> {
  return new PdfDocument({ inputBytes: new Uint8Array(await file.arrayBuffer()), password });
}

let reopen: () => PdfDocument;
let held: PdfDocument | undefined;

/** Opens the document that this worker is for. */
export async function holdDocument({ file, password }: DocumentFile): Promise<void> {
  const inputBytes = new Uint8Array(await file.arrayBuffer());
  reopen = () => new PdfDocument({ inputBytes, password });
  held = reopen();
}

/** The same once more as its file has it, to be changed and saved. */
export function reopenDocument(): PdfDocument {
  return reopen();
}

/** The document that this worker is for. Tasks only read it. */
export function heldDocument(): PdfDocument {
  return held!;
}
