import { FileError, type FileInfo } from "@paperlon/platform";
import { SharedPreferencesManager } from "../../preferences/shared-preferences-manager.ts";
import { registry } from "../../state/holders.ts";
import { ValueCubit } from "../../state/value-cubit.ts";
import { DocumentSearch } from "./document-search.ts";
import { fileCubits } from "./file-cubits.ts";
import type { FileModel } from "./file-model.ts";
import { getFileType } from "./file-system-type.ts";
import { PdfLocks } from "./pdf-locks.ts";
import { publishSoon } from "./publish-soon.ts";
import type { TabBarType } from "./tab-bar-type.ts";

/** Files that are listed in one go. Taps and drawing get their turn in between. */
const slice = 500;

/** The time from one reload to the next, in milliseconds. */
const shortestPause = 5000;

/** All documents, merged from the lists of their kinds. Changes are made there. */
export class AllFileCubit extends ValueCubit<readonly FileModel[]> {
  readonly #cubits = Object.entries(fileCubits).map(([type, cubit]) => ({
    type,
    cubit: registry.get(cubit),
  }));
  readonly #subscriptions = this.#cubits.map(({ cubit }) =>
    cubit.listen(() => publishSoon(this.#publish)),
  );
  readonly #locks = new PdfLocks();
  #lists: readonly (readonly FileModel[])[] = [];
  #merged: readonly FileModel[] = [];
  #scanning: Promise<void> | undefined;
  #nextReloadTime = 0;
  #postponed: Promise<void> | undefined;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    super([]);
  }

  override get state(): readonly FileModel[] {
    const lists = this.#cubits.map(({ cubit }) => cubit.state);
    if (lists.some((list, index) => list !== this.#lists[index])) {
      this.#lists = lists;
      this.#merged = lists.flat();
    }
    return this.#merged;
  }

  /**
   * Looks for documents on the phone. The lists fill meanwhile, and only a complete scan takes off
   * what is gone. Whoever asks during a scan waits for that one.
   */
  initAll(): Promise<void> {
    this.#scanning ??= this.#scan().finally(() => {
      this.#scanning = undefined;
    });
    return this.#scanning;
  }

  /** The same for users who may ask again and again: who asks too soon waits. */
  reloadFile(): Promise<void> {
    const pause = this.#nextReloadTime - performance.now();
    if (pause <= 0) {
      this.#nextReloadTime = performance.now() + shortestPause;
      return this.initAll();
    }
    this.#postponed ??= new Promise<void>((resolve) => {
      this.#timer = setTimeout(resolve, pause);
    }).then(() => {
      this.#postponed = undefined;
      return this.reloadFile();
    });
    return this.#postponed;
  }

  override close(): void {
    clearTimeout(this.#timer);
    for (const stop of this.#subscriptions) stop();
    this.#locks.close();
    super.close();
  }

  async #scan(): Promise<void> {
    for (const { cubit } of this.#cubits) cubit.beginScan();
    const search = DocumentSearch.take();
    try {
      for await (const batch of search) {
        for (let start = 0; start < batch.length; start += slice) {
          this.#add(batch.slice(start, start + slice));
          await new Promise((resolve) => setTimeout(resolve));
        }
      }
    } catch (error) {
      // There is nothing to look for, and the lists' page says why.
      if (error instanceof FileError && ["denied", "missing"].includes(error.code)) return;
      throw error;
    }
    for (const { cubit } of this.#cubits) cubit.endScan(search.unreadable);
    this.#locks.findRest();
    this.#locks.forgetOthers();
  }

  #add(batch: readonly FileInfo[]): void {
    const bookmarks = new Set(SharedPreferencesManager.getSaveList());
    for (const { type, cubit } of this.#cubits) {
      const found = batch.filter(({ path }) => getFileType(path) === type);
      const fresh = cubit.addFound(found, bookmarks);
      if (type === "pdf" && fresh.length > 0) this.#locks.find(fresh);
    }
  }

  readonly #publish = () => super.update(this.state);
}

/** The list behind a tab. */
export function valueCubit(type: TabBarType): ValueCubit<readonly FileModel[]> {
  return registry.get<ValueCubit<readonly FileModel[]>>(
    type === "all" ? AllFileCubit : fileCubits[type],
  );
}
