import { FileError, type FileInfo, files } from "@paperlon/platform";

/** Where a document's bytes come from. */
export interface PdfProvider {
  getPdfBytes(): Promise<Blob>;
}

/** A PDF file of the phone's storage as it was when it was first read. */
export class FilePdf implements PdfProvider {
  readonly path: string;
  readonly #info: Promise<FileInfo | undefined>;
  #bytes: Promise<Blob> | undefined;

  constructor(path: string, info?: FileInfo, bytes?: Blob) {
    this.path = path;
    this.#info = info ? Promise.resolve(info) : files.stat(path).catch(() => undefined);
    this.#bytes = bytes && Promise.resolve(bytes);
  }

  /** Reads the file once, after its size and time, so that a later change of it never goes unseen. */
  getPdfBytes(): Promise<Blob> {
    this.#bytes ??= this.#info.then(() => files.readBlob(this.path));
    return this.#bytes;
  }

  /** Puts other bytes in its place. Fails with "changed" when it is no longer the one that was read. */
  async replace(bytes: Blob): Promise<FileInfo> {
    const seen = await this.#info;
    if (!seen) throw new FileError("missing");
    return files.replace(seen, bytes);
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
