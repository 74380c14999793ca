import type { FileInfo } from "@paperlon/platform";
import { v1 as createId } from "uuid";
import { getCubitForFile } from "../../documents/store/file-cubits.ts";
import { FileModel } from "../../documents/store/file-model.ts";
import { appRouter } from "../../navigation/app-router.ts";

export interface NewFileOptions {
  /** Back leads to the screen that is there now, in place of which the file is shown otherwise. */
  isAbove?: boolean;
}

/** Lists a file that a tool has made, and shows it. */
export function showNewFile(
  file: FileInfo,
  title: string,
  { isAbove = false }: NewFileOptions = {},
): void {
  const fileModel = new FileModel({ id: createId(), file });
  getCubitForFile(file.path)?.addFile(fileModel);
  appRouter[isAbove ? "push" : "replace"]("FileSuccessRoute", { fileModel, title, isAbove });
}
