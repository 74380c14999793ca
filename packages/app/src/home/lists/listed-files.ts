import type { FileModel } from "../../documents/store/file-model.ts";
import type { BottomTab } from "../../navigation/bottom-tab-cubit.ts";
import { categorizeFiles } from "./categorize-files.ts";

/** Those of the documents that a page of the shell lists. */
export function listedFiles(tab: BottomTab, files: readonly FileModel[]): readonly FileModel[] {
  if (tab === "bookmark") return files.filter(({ isBookmark }) => isBookmark);
  if (tab === "recent") return Object.values(categorizeFiles(files)).flat();
  return files;
}
