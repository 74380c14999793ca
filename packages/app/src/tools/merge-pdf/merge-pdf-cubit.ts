import { type FileInfo, Queue } from "@paperlon/platform";
import type { DocumentFile } from "@paperlon/viewer/tasks";
import { moveItem } from "../../elements/move-item.ts";
import { ValueCubit } from "../../state/value-cubit.ts";
import type { PdfFileWithPassword } from "./merge-pdf.ts";

export interface MergePdfState {
  /** The files are being put in order; until then the user picks them. */
  readonly isMerging: boolean;
  /** In the order in which they are merged. */
  readonly selectedFiles: readonly PdfFileWithPassword[];
  /** The paths of files that were tapped and are still looked at. */
  readonly awaitedPaths: readonly string[];
}

/** Finds out what opens a file. Gives nothing where it can't be merged. */
type Look = (file: FileInfo) => Promise<DocumentFile | undefined>;

export class MergePdfCubit extends ValueCubit<MergePdfState> {
  readonly #taps = new Queue();

  constructor() {
    super({ isMerging: false, selectedFiles: [], awaitedPaths: [] });
  }

  /**
   * Takes a file into the choice or out of it. Taps take effect in their order, however long it
   * takes to look at a file.
   */
  toggleSelection(file: FileInfo, look: Look): void {
    if (this.isExistFile(file)) {
      this.removeFile(file);
      return;
    }
    const { path } = file;
    this.update({ ...this.state, awaitedPaths: this.state.awaitedPaths.concat(path) });
    // It may be tapped again before or while it is looked at.
    const isAwaited = () => this.state.awaitedPaths.includes(path);
    void this.#taps.run(async () => {
      const pdf = isAwaited() && (await look(file).catch(() => undefined));
      if (!isAwaited()) return;
      this.removeFile(file);
      if (pdf) this.#select([...this.state.selectedFiles, { file, password: pdf.password }]);
    });
  }

  /** Whether a file is in the choice, or about to be. */
  isExistFile({ path }: FileInfo): boolean {
    const { selectedFiles, awaitedPaths } = this.state;
    return awaitedPaths.includes(path) || selectedFiles.some(({ file }) => file.path === path);
  }

  removeFile({ path }: FileInfo): void {
    const { selectedFiles, awaitedPaths } = this.state;
    this.update({
      ...this.state,
      selectedFiles: selectedFiles.filter(({ file }) => file.path !== path),
      awaitedPaths: awaitedPaths.filter((awaited) => awaited !== path),
    });
  }

  /** Moves a file so that it has the new index afterwards. */
  reorderFiles(oldIndex: number, newIndex: number): void {
    this.#select(moveItem(this.state.selectedFiles, oldIndex, newIndex));
  }

  toggleMerge(): void {
    this.update({ ...this.state, isMerging: !this.state.isMerging });
  }

  #select(selectedFiles: readonly PdfFileWithPassword[]): void {
    this.update({ ...this.state, selectedFiles });
  }
}
