import { downloadPath, FileError, type FileInfo, files } from "@paperlon/platform";
import type { PdfProvider } from "../open-document.ts";

/** A PDF file of the phone's storage as it was when it was first read or looked at. */
export class FilePdf implements PdfProvider {
  readonly path: string;
  #seen: Promise<FileInfo | undefined> | undefined;
  #bytes: Promise<Blob> | undefined;
  /** What it begins with, if that isn't all of it. */
  readonly #start: Blob | undefined;

  constructor(path: string, info?: FileInfo, bytes?: Blob, start?: Blob) {
    this.path = path;
    this.#start = start;
    this.#seen = info && Promise.resolve(info);
    this.#bytes = bytes && Promise.resolve(bytes);
  }

  /** Reads the file once. Its size and time are from before that, so that no later change goes unseen. */
  getPdfBytes(): Promise<Blob> {
    if (this.#bytes) return this.#bytes;
    const { path } = this;
    const reading = files.readBlob(path);
    this.#bytes = reading;
    this.#seen ??= reading.then(
      ({ size, lastModified }) => ({ path, size, modified: lastModified }),
      () => undefined,
    );
    return reading;
  }

  /**
   * Puts other bytes in its place. Where it is no longer the one that was read, or may not be written,
   * they become a new file beside it, or else one in the Download folder.
   * @param start what they begin with, if that was read once: the file may have it
   */
  async replace(bytes: Blob, start?: Blob): Promise<FileInfo> {
    const seen = await this.#info;
    const kept = start && start === (this.#start ?? (await this.#bytes)) ? start.size : 0;
    const name = this.path.slice(this.path.lastIndexOf("/") + 1);
    const replaced = seen
      ? files.replace(seen, bytes, kept)
      : Promise.reject(new FileError("missing"));
    return replaced
      .catch(ifRefused(() => files.create(this.path, bytes)))
      .catch(ifRefused(() => files.create(`${downloadPath}/${name}`, bytes)));
  }

  get #info(): Promise<FileInfo | undefined> {
    this.#seen ??= files.stat(this.path).catch(() => undefined);
    return this.#seen;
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

const refusals: readonly unknown[] = ["changed", "missing", "denied"];

/** Takes another way where only this place is closed. Every other failure stays one. */
function ifRefused<Result>(next: () => Promise<Result>): (error: unknown) => Promise<Result> {
  return async (error) => {
    if (error instanceof FileError && refusals.includes(error.code)) return next();
    throw error;
  };
}
