import type { FileModel } from "./file-model.ts";
import { baseName, isNote } from "./file-name.ts";

/** The lower-case extensions of the files that the application knows. */
const extensionsOf = {
  pdf: [".pdf"],
  word: [".doc", ".docx"],
  excel: [".xls", ".xlsx"],
  ppt: [".ppt", ".pptx"],
  image: [".jpg", ".jpeg", ".png", ".gif", ".bmp"],
} as const;

export type FileSystemType = keyof typeof extensionsOf | "others";

/** Those of the documents that the lists hold. */
export const allTypeExtension: readonly string[] = [
  ...extensionsOf.pdf,
  ...extensionsOf.word,
  ...extensionsOf.excel,
  ...extensionsOf.ppt,
];

const typeOf = new Map(
  Object.entries(extensionsOf).flatMap(([type, extensions]) =>
    extensions.map((extension) => [extension as string, type as FileSystemType]),
  ),
);

/** From the last dot of the name, in lower case. Empty where the name has none. */
export function extensionOf(path: string): string {
  const name = baseName(path);
  const dot = name.lastIndexOf(".");
  return dot < 0 ? "" : name.slice(dot).toLowerCase();
}

export function getFileType(path: string): FileSystemType {
  if (isNote(baseName(path))) return "others";
  return typeOf.get(extensionOf(path)) ?? "others";
}

export function isPdf({ file }: FileModel): boolean {
  return getFileType(file.path) === "pdf";
}
