import { type FileInfo, files, storagePath } from "@paperlon/platform";
import { allTypeExtension } from "./file-system-type.ts";

/** What other applications keep there is no document of the user's. */
const skippedFolders = [`${storagePath}/Android`, `${storagePath}/Movies`];

let begun: DocumentSearch | undefined;

/** Looks through the phone's storage for documents, from the moment it is made. */
export class DocumentSearch {
  /** The folders that could not be read. */
  readonly unreadable: string[] = [];
  readonly #batches = files.walk(storagePath, skippedFolders, {
    endings: allTypeExtension,
    onUnreadable: (folder) => this.unreadable.push(folder),
  });
  readonly #first = this.#batches.next();

  /** Whether the storage can be read. A search that begins with this question is left to the next scan. */
  static async isPossible(): Promise<boolean> {
    begun ??= new DocumentSearch();
    try {
      await begun.#first;
      return true;
    } catch {
      begun = undefined;
      return false;
    }
  }

  static take(): DocumentSearch {
    const search = begun ?? new DocumentSearch();
    begun = undefined;
    return search;
  }

  async *[Symbol.asyncIterator](): AsyncGenerator<FileInfo[], void> {
    const { done, value } = await this.#first;
    if (done) return;
    yield value;
    yield* this.#batches;
  }
}
