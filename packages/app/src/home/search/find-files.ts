import type { FileModel } from "../../documents/store/file-model.ts";
import { baseName, searchFor } from "../../documents/store/file-name.ts";

/** So many documents stand there before anything is searched. */
const suggestions = 5;

/** The documents whose names hold the text, in whatever case and with or without accents. */
export function findFiles(files: readonly FileModel[], query: string): readonly FileModel[] {
  if (!query.trim()) return files.slice(0, suggestions);
  const isFound = searchFor(query);
  return files.filter(({ file }) => isFound(baseName(file.path)));
}
