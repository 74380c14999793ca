import type { FileInfo } from "@paperlon/platform";
import type { FileModel } from "./file-model.ts";
import { baseName } from "./file-name.ts";

/** Where each file stood when it was last sorted. */
const places = new WeakMap<FileInfo, number>();

/** Sorts documents by name as the language does it, with "2" before "10". */
export function sortByName(list: readonly FileModel[], language: string): FileModel[] {
  const { compare } = new Intl.Collator(language, { numeric: true });
  const sorted = list
    .map((document) => ({
      document,
      name: baseName(document.file.path),
      place: places.get(document.file) ?? Number.MAX_VALUE,
    }))
    // Comparing names takes long, and those that are in order already need little of it.
    .sort((a, b) => a.place - b.place)
    .sort((a, b) => compare(a.name, b.name));
  return sorted.map(({ document }, place) => {
    places.set(document.file, place);
    return document;
  });
}
