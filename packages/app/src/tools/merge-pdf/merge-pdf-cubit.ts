import type { FileInfo } from "@paperlon/platform";
import { ValueCubit } from "../../state/value-cubit.ts";
import type { PdfFileWithPassword } from "./merge-pdf.ts";

export interface MergePdfState {
  /** The files are being put in order; until then the user picks them. */
  readonly isMerging: boolean;
  /** In the order in which they are merged. */
  readonly selectedFiles: readonly PdfFileWithPassword[];
}

export class MergePdfCubit extends ValueCubit<MergePdfState> {
  #lastTurn = Promise.resolve();

  constructor() {
    super({ isMerging: false, selectedFiles: [] });
  }

  /** Lets taps take effect in their order, however long it takes to look at a file. */
  inTurn(choose: () => Promise<void>): void {
    this.#lastTurn = this.#lastTurn.then(choose, choose);
  }

  /** Takes a file into the choice or out of it. */
  toggleSelection(file: FileInfo, password?: string): void {
    if (this.isExistFile(file)) this.removeFile(file);
    else this.#select([...this.state.selectedFiles, { file, password }]);
  }

  isExistFile({ path }: FileInfo): boolean {
    return this.state.selectedFiles.some(({ file }) => file.path === path);
  }

  removeFile({ path }: FileInfo): void {
    this.#select(this.state.selectedFiles.filter(({ file }) => file.path !== path));
  }

  /** Moves a file so that it has the new index afterwards. */
  reorderFiles(oldIndex: number, newIndex: number): void {
    const selectedFiles = [...this.state.selectedFiles];
    selectedFiles.splice(newIndex, 0, ...selectedFiles.splice(oldIndex, 1));
    this.#select(selectedFiles);
  }

  toggleMerge(): void {
    this.update({ ...this.state, isMerging: !this.state.isMerging });
  }

  #select(selectedFiles: readonly PdfFileWithPassword[]): void {
    this.update({ ...this.state, selectedFiles });
  }
}
