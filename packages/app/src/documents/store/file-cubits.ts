import type { FileInfo } from "@paperlon/platform";
import { v1 as createId } from "uuid";
import { registry } from "../../state/holders.ts";
import { BaseFileCubit } from "./base-file-cubit.ts";
import { FileModel } from "./file-model.ts";
import { getFileType } from "./file-system-type.ts";

export class PdfCubit extends BaseFileCubit {}
export class DocsCubit extends BaseFileCubit {}
export class ExcelCubit extends BaseFileCubit {}
export class PptCubit extends BaseFileCubit {}

/** In the order in which the merged list has them. */
export const fileCubits = { pdf: PdfCubit, word: DocsCubit, excel: ExcelCubit, ppt: PptCubit };

/** The list for files with this extension. Images and unknown files have none. */
export function getCubitForFile(path: string): BaseFileCubit | undefined {
  const type = getFileType(path);
  return type === "image" || type === "others" ? undefined : registry.get(fileCubits[type]);
}

/** Lists a document as it is after its changes were written, which may have made a new file. */
export function listWritten(document: FileModel, file: FileInfo): FileModel {
  if (file.path !== document.file.path) return listNewFile(file, document.isLock);
  const written = document.copyWith({ file });
  getCubitForFile(file.path)?.addFile(written);
  return written;
}

/** Lists a file that the application has just made. */
export function listNewFile(file: FileInfo, isLock = false): FileModel {
  const record = new FileModel({ id: createId(), file, isLock });
  getCubitForFile(file.path)?.addFile(record);
  return record;
}
