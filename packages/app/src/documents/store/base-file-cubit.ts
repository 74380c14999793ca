import { type FileInfo, settings } from "@paperlon/platform";
import { v1 as createId } from "uuid";
import { SharedPreferencesManager } from "../../preferences/shared-preferences-manager.ts";
import { ValueCubit } from "../../state/value-cubit.ts";
import { FileModel, isSameFile } from "./file-model.ts";
import { publishSoon } from "./publish-soon.ts";

/** What a running scan must know so as not to undo what others do meanwhile. */
interface Scan {
  /** Listed when the scan began, and not found yet. */
  readonly unseen: Set<string>;
  /** Added, changed or removed by others since. What the scan says of these may be old. */
  readonly touched: Set<string>;
}

/**
 * The documents of one kind, in the order in which they were found or made. `state` is always up to
 * date; listeners hear of all changes of a frame at once.
 */
export class BaseFileCubit extends ValueCubit<readonly FileModel[]> {
  #records = new Map<string, FileModel>();
  #list: readonly FileModel[] | undefined = [];
  #scan: Scan | undefined;
  readonly #stopListening: () => void;

  constructor() {
    super([]);
    this.#stopListening = settings.onChange("fileSave", () => this.#followBookmarks());
  }

  override get state(): readonly FileModel[] {
    this.#list ??= [...this.#records.values()];
    return this.#list;
  }

  /** Lists a new document. One that is listed already keeps its id and its place. */
  addFile(record: FileModel): void {
    const { file, isLock } = record;
    const known = this.#records.get(file.path);
    this.#touch(file.path);
    if (known && isSameFile(known.file, file) && known.isLock === isLock) return;
    this.#set(known ? known.copyWith({ file, isLock }) : record);
  }

  /** Puts a record in the place of the one with its path or id, if there is one. */
  updateFile(record: FileModel): void {
    const { path } = record.file;
    const isSame = (other: FileModel) => other.file.path === path || other.id === record.id;
    const replaced = this.state.find(isSame);
    if (!replaced) return;
    this.#touch(path);
    this.#touch(replaced.file.path);
    // A scan may have found the new name before this.
    const others = this.state.filter((other) => other === replaced || !isSame(other));
    this.#records = new Map(
      others.map((other) => (other === replaced ? [path, record] : [other.file.path, other])),
    );
    this.#changed();
  }

  /** Takes a document off the list. The file itself stays. */
  removeFile(path: string): void {
    this.#touch(path);
    if (this.#records.delete(path)) this.#changed();
  }

  /** Publishes a record anew whose opening time has changed. */
  renew(path: string): void {
    const record = this.#records.get(path);
    if (record) this.#set(record.copyWith({}));
  }

  /** Completes when the change is kept, and fails when it was taken back. */
  async toggleBookmark({ path }: FileInfo): Promise<void> {
    const record = this.#records.get(path);
    if (!record) return;
    const change = record.isBookmark ? { remove: [path] } : { add: [path] };
    await SharedPreferencesManager.changeSaveList(change);
  }

  /** Notes whether a file needs a password, unless it has changed since it was looked at. */
  setLock(file: FileInfo, isLock: boolean): void {
    const record = this.#records.get(file.path);
    if (!record || record.isLock === isLock || !isSameFile(record.file, file)) return;
    this.#set(record.copyWith({ isLock }));
  }

  beginScan(): void {
    this.#scan = { unseen: new Set(this.#records.keys()), touched: new Set() };
  }

  /** Lists what a scan has found. Gives the files that are new or have changed. */
  addFound(files: readonly FileInfo[], bookmarks: ReadonlySet<string>): FileInfo[] {
    const { unseen, touched } = this.#scan!;
    return files.filter((file) => {
      const known = this.#records.get(file.path);
      unseen.delete(file.path);
      if (touched.has(file.path) || (known && isSameFile(known.file, file))) return false;
      const isBookmark = bookmarks.has(file.path);
      this.#set(known?.copyWith({ file }) ?? new FileModel({ id: createId(), file, isBookmark }));
      return true;
    });
  }

  /** Removes what a complete scan did not find, except below folders that it could not read. */
  endScan(unreadable: readonly string[]): void {
    for (const path of this.#scan!.unseen) {
      if (unreadable.some((folder) => path.startsWith(`${folder}/`))) continue;
      this.#records.delete(path);
      this.#changed();
    }
    this.#scan = undefined;
  }

  override close(): void {
    this.#stopListening();
    super.close();
  }

  #touch(path: string): void {
    this.#scan?.touched.add(path);
    this.#scan?.unseen.delete(path);
  }

  #followBookmarks(): void {
    const bookmarks = new Set(SharedPreferencesManager.getSaveList());
    for (const [path, record] of this.#records) {
      const isBookmark = bookmarks.has(path);
      if (record.isBookmark !== isBookmark) this.#set(record.copyWith({ isBookmark }));
    }
  }

  #set(record: FileModel): void {
    this.#records.set(record.file.path, record);
    this.#changed();
  }

  #changed(): void {
    this.#list = undefined;
    publishSoon(this.#publish);
  }

  readonly #publish = () => super.update(this.state);
}
