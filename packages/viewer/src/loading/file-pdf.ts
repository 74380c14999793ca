import { type FileInfo, files } from "@paperlon/platform";

/** Where a document's bytes come from. */
export interface PdfProvider {
  getPdfBytes(): Promise<Blob>;
}

/** A PDF file of the phone's storage as it was when it was first read. */
export class FilePdf implements PdfProvider {
  readonly path: string;
  readonly #info: Promise<FileInfo | undefined>;
  #bytes: Promise<Blob> | undefined;

  constructor(path: string) {
    this.path = path;
    this.#info = files.stat(path).catch(() => undefined);
  }

  /** Reads the file once, after its size and time, so that a later change of it never goes unseen. */
  getPdfBytes(): Promise<Blob> {
    this.#bytes ??= this.#info.then(() => files.readBlob(this.path));
    return this.#bytes;
  }

  /** Whether another look at the same file shows the same size and time. */
  async isLike(other: FilePdf): Promise<boolean> {
    const [info, otherInfo] = await Promise.all([this.#info, other.#info]);
    return (
      this.path === other.path &&
      info?.size === otherInfo?.size &&
      info?.modified === otherInfo?.modified
    );
  }
}
