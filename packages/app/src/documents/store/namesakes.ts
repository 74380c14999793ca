import { readable, storagePath } from "@paperlon/platform";
import { registry } from "../../state/holders.ts";
import { AllFileCubit } from "./all-file-cubit.ts";

type Folders = readonly string[];

let counted: unknown;
/** The folders that hold a document of the same name, for each name that several have. */
let places: ReadonlyMap<string, readonly Folders[]> = new Map();

/** What tells a document from others of the same name, if there are any: the folders that they don't share. */
export function tellingFolder(path: string): string | undefined {
  const documents = registry.get(AllFileCubit).state;
  if (documents !== counted) {
    counted = documents;
    places = findPlaces(documents.map(({ file }) => file.path));
  }
  const all = places.get(nameOf(path));
  return all && (readable(differing(foldersOf(path), all).join("/")) || undefined);
}

function findPlaces(paths: readonly string[]): Map<string, Folders[]> {
  const first = new Map<string, string>();
  const found = new Map<string, Folders[]>();
  for (const path of paths) {
    const name = nameOf(path);
    const other = first.get(name);
    if (other === undefined) first.set(name, path);
    else if (found.has(name)) found.get(name)!.push(foldersOf(path));
    else found.set(name, [foldersOf(other), foldersOf(path)]);
  }
  return found;
}

function differing(own: Folders, all: readonly Folders[]): Folders {
  const isShared = (index: number) =>
    all.every((folders) => folders.at(index) !== undefined && folders.at(index) === own.at(index));
  let start = 0;
  while (isShared(start)) start++;
  let end = own.length;
  while (end > start && isShared(end - own.length - 1)) end--;
  return own.slice(start, end);
}

function nameOf(path: string): string {
  return path.slice(path.lastIndexOf("/") + 1);
}

function foldersOf(path: string): Folders {
  return path
    .slice(storagePath.length + 1)
    .split("/")
    .slice(0, -1);
}
