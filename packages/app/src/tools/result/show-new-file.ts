import type { FileInfo } from "@paperlon/platform";
import { v1 as createId } from "uuid";
import { getCubitForFile } from "../../documents/store/file-cubits.ts";
import { FileModel } from "../../documents/store/file-model.ts";
import { appRouter } from "../../navigation/app-router.ts";

/** Lists a file that a tool has made, and shows it in place of the tool's screen. */
export function showNewFile(file: FileInfo, title: string): void {
  const fileModel = new FileModel({ id: createId(), file });
  getCubitForFile(file.path)?.addFile(fileModel);
  appRouter.replace("FileSuccessRoute", { fileModel, title });
}
