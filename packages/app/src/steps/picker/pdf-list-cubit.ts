import type { FileInfo } from "@paperlon/platform";
import { PdfCubit } from "../../documents/store/file-cubits.ts";
import type { FileModel } from "../../documents/store/file-model.ts";
import { searchFor } from "../../documents/store/file-name.ts";
import { sortAsChosen } from "../../documents/store/sort-type.ts";
import { registry } from "../../state/holders.ts";
import { ValueCubit } from "../../state/value-cubit.ts";

export type PdfListState =
  | { readonly name: "initial" | "loading" }
  | { readonly name: "loaded"; readonly data: readonly FileModel[] };

export interface PdfChoice {
  /** Without it, only those that are locked or only those that are not. */
  all?: boolean;
  unProtectedPdfs?: boolean;
  /** The one that comes first. */
  file?: FileInfo | undefined;
}

/** The sign that the list is on its way stays at least this long, in milliseconds. */
const shortestLoading = 150;

/** The PDFs that a tool offers, as far as they match what the user searches. */
export class PdfListCubit extends ValueCubit<PdfListState> {
  #fetched: readonly FileModel[] = [];
  #search = { query: "", isDone: false };
  #stopFollowing: (() => void) | undefined;

  constructor() {
    super({ name: "initial" });
  }

  /** Takes the PDFs from the store, and from then on also what changes there. */
  async fetchPdf(choice: PdfChoice = {}): Promise<void> {
    const pdfs = registry.get(PdfCubit);
    const take = () => {
      this.#fetched = choose(sortAsChosen(pdfs.state), choice);
      this.searchPdf(this.#search.query, this.#search);
    };
    this.#stopFollowing?.();
    this.#stopFollowing = pdfs.listen(take);
    this.update({ name: "loading" });
    await new Promise((resolve) => setTimeout(resolve, shortestLoading));
    take();
  }

  /** Shows what has the text in its path. When the user is done, no match means everything. */
  searchPdf(query: string, { isDone = false } = {}): void {
    const isFound = searchFor(query);
    const found = this.#fetched.filter(({ file }) => isFound(file.path));
    const isInVain = isDone && found.length === 0;
    // What is wanted may be found later.
    this.#search = { query, isDone };
    this.update({ name: "loaded", data: isInVain ? this.#fetched : found });
  }

  override close(): void {
    this.#stopFollowing?.();
    super.close();
  }
}

function choose(
  pdfs: readonly FileModel[],
  { all = true, unProtectedPdfs = true, file }: PdfChoice,
): readonly FileModel[] {
  const offered = all ? pdfs : pdfs.filter(({ isLock }) => isLock !== unProtectedPdfs);
  const first = offered.find((pdf) => pdf.file.path === file?.path);
  return first ? [first, ...offered.filter((pdf) => pdf !== first)] : offered;
}
