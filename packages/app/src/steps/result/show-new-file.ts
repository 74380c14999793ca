import type { FileInfo } from "@paperlon/platform";
import { listNewFile } from "../../documents/store/file-cubits.ts";
import { appRouter } from "../../navigation/app-router.ts";

export interface NewFileOptions {
  /** Back leads to the screen that is there now, in place of which the file is shown otherwise. */
  isAbove?: boolean;
  /** The assistant has written it. */
  aiSuccess?: boolean;
}

/** Lists a file that a tool has made, and shows it. */
export function showNewFile(
  file: FileInfo,
  title: string,
  { isAbove = false, aiSuccess = false }: NewFileOptions = {},
): void {
  const fileModel = listNewFile(file);
  appRouter[isAbove ? "push" : "replace"]("FileSuccessRoute", {
    fileModel,
    title,
    isAbove,
    aiSuccess,
  });
}
