import { FileError, type FileInfo, files, storagePath } from "@paperlon/platform";
import { registry } from "../../state/holders.ts";
import { ValueCubit } from "../../state/value-cubit.ts";
import { allTypeExtension } from "./file-system-type.ts";

/** What other applications keep there is no document of the user's. */
const skippedFolders = [`${storagePath}/Android`, `${storagePath}/Movies`];

/** Systems keep there for a while what people have deleted in other applications. */
const trash = /\/(\.trash(es|-\d+)?|\.local\/share\/trash|\$recycle\.bin)\/|\/\.trashed-\d+-/i;

/** Whether the storage is gone, as when its drive was unplugged. Every search finds out. */
export class StorageLostCubit extends ValueCubit<boolean> {
  constructor() {
    super(false);
  }
}

let begun: DocumentSearch | undefined;

/** Looks through the phone's storage for documents, from the moment it is made. */
export class DocumentSearch {
  /** The folders that could not be read. */
  readonly unreadable: string[] = [];
  readonly #batches = files.walk(storagePath, skippedFolders, {
    endings: allTypeExtension,
    onUnreadable: (folder) => this.unreadable.push(folder),
  });
  readonly #first = this.#begin();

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
    yield value.filter(isKept);
    for await (const batch of this.#batches) yield batch.filter(isKept);
  }

  async #begin(): Promise<IteratorResult<FileInfo[], void>> {
    const lost = registry.get(StorageLostCubit);
    try {
      const first = await this.#batches.next();
      lost.update(false);
      return first;
    } catch (error) {
      lost.update(error instanceof FileError && error.code === "missing");
      throw error;
    }
  }
}

function isKept({ path }: FileInfo): boolean {
  return !trash.test(path);
}
