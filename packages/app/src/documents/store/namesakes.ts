import { readable, storagePath } from "@paperlon/platform";
import { registry } from "../../state/holders.ts";
import { ValueCubit } from "../../state/value-cubit.ts";
import { AllFileCubit } from "./all-file-cubit.ts";

type Folders = readonly string[];

/** The folders that hold a document of the same name, for each name that several have. */
type Places = ReadonlyMap<string, readonly Folders[]>;

/** How much longer than a comparison the pause after it is: a scan changes the lists again and again. */
const patience = 50;

/** Tells documents of one name apart. */
export class NamesakeCubit extends ValueCubit<Places> {
  readonly #documents = registry.get(AllFileCubit);
  readonly #stop = this.#documents.listen(() => {
    this.#timer ??= setTimeout(this.#compare, this.#nextTime - performance.now());
  });
  #timer: ReturnType<typeof setTimeout> | undefined;
  #nextTime = 0;

  constructor() {
    super(new Map());
    this.#compare();
  }

  /** What tells a document from others of the same name, if there are any: the folders that they don't share. */
  tellingFolder(path: string): string | undefined {
    const all = this.state.get(nameOf(path));
    return all && (readable(differing(foldersOf(path), all).join("/")) || undefined);
  }

  override close(): void {
    clearTimeout(this.#timer);
    this.#stop();
    super.close();
  }

  readonly #compare = () => {
    this.#timer = undefined;
    const start = performance.now();
    const places = findPlaces(this.#documents.state.map(({ file }) => file.path));
    const end = performance.now();
    this.#nextTime = end + patience * (end - start);
    this.update(places);
  };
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
  let start = 0;
  while (start < own.length && all.every((folders) => folders[start] === own[start])) start++;
  let end = own.length;
  // What a shorter path shares at its start, it doesn't share once more at its end.
  const isShared = (folders: Folders) => {
    const index = folders.length - own.length + end - 1;
    return index >= start && folders[index] === own[end - 1];
  };
  while (end > start && all.every(isShared)) end--;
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
