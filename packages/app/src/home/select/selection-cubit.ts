import type { FileModel } from "../../documents/store/file-model.ts";
import { ValueCubit } from "../../state/value-cubit.ts";

/** The paths of the documents that are ticked on one screen. The lists know nothing of them. */
export class SelectionCubit extends ValueCubit<ReadonlySet<string>> {
  constructor() {
    super(new Set());
  }

  toggleSelection({ file }: FileModel): void {
    const paths = new Set(this.state);
    if (!paths.delete(file.path)) paths.add(file.path);
    this.update(paths);
  }

  /** Ticks all documents of the list, or none when all are ticked. */
  toggleCheckAll(list: readonly FileModel[]): void {
    this.update(new Set(this.isCheckAll(list) ? [] : list.map(({ file }) => file.path)));
  }

  isCheckAll(list: readonly FileModel[]): boolean {
    return list.length > 0 && list.every(({ file }) => this.state.has(file.path));
  }

  /** The ticked ones of the list: what has gone from it is no longer meant. */
  selectedFiles(list: readonly FileModel[]): FileModel[] {
    return list.filter(({ file }) => this.state.has(file.path));
  }
}
