import { mkdir } from "node:fs/promises";
import { basename, dirname, isAbsolute, join, relative, sep } from "node:path";
import { findReal, onDisk } from "./disk-paths.ts";
import {
  documentsPath,
  downloadPath,
  picturesPath,
  storagePath,
  temporaryPath,
} from "./messages.ts";

const publicFolders: readonly string[] = [downloadPath, picturesPath];

/** Turns the phone's paths into real ones and refuses those that lead out of its folders. */
export class PhoneFolders {
  /** The real folder behind the phone's shared storage. */
  readonly storage: string;
  /** The real folder with all settings, which is closed even where it lies in the storage. */
  readonly settings: string;
  readonly #roots: ReadonlyMap<string, string>;

  private constructor(storage: string, settings: string, own: string) {
    this.storage = storage;
    this.settings = settings;
    this.#roots = new Map([
      [storagePath, storage],
      [documentsPath, join(own, "files")],
      [temporaryPath, join(own, "cache")],
    ]);
  }

  /** @param own the folder for the application's documents and temporary files */
  static async open(storage: string, settings: string, own: string): Promise<PhoneFolders> {
    const folders = new PhoneFolders(
      await findReal(storage),
      await findReal(settings),
      await findReal(own),
    );
    for (const root of folders.#roots.values()) await mkdir(root, { recursive: true });
    return folders;
  }

  /** The real path of a file or folder that exists, with every link followed. */
  async find(path: string): Promise<string> {
    return this.#check(await findReal(this.#locate(path)));
  }

  /** The real path of an entry in an existing folder. A link standing there is not followed. */
  async findEntry(path: string): Promise<string> {
    const place = this.#locate(path);
    const folder = this.#check(await findReal(dirname(place)));
    return this.#check(join(folder, basename(place)));
  }

  /** Where a new file goes. Makes the public folders for such, and those inside the application's own. */
  async findNew(path: string): Promise<string> {
    const isOwn = !path.startsWith(`${storagePath}/`);
    if (isOwn || publicFolders.includes(dirname(path))) {
      const folder = dirname(this.#locate(path));
      await findReal(this.#locate(storagePath));
      // Where a disk is write-protected, what is made with its parents only counts as missing.
      const making = mkdir(onDisk(folder), { recursive: isOwn });
      await making.catch((error) => findReal(folder).catch(() => Promise.reject(error)));
    }
    return this.findEntry(path);
  }

  /** The same for the application's own folders alone. */
  async findOwn(path: string): Promise<string> {
    if (path.startsWith(storagePath)) throw refusal();
    return this.findNew(path);
  }

  #locate(path: string): string {
    for (const [root, real] of this.#roots) {
      if (path !== root && !path.startsWith(`${root}/`)) continue;
      const names = path.slice(root.length).split("/").filter(Boolean);
      if (names.every(isName)) return join(real, ...names);
    }
    throw refusal();
  }

  #check(real: string): string {
    for (const [path, root] of this.#roots) {
      const isClosed = path === storagePath && this.#isSetting(real);
      if (contains(root, real) && !isClosed) return real;
    }
    throw refusal();
  }

  #isSetting(real: string): boolean {
    return contains(this.storage, this.settings) && contains(this.settings, real);
  }
}

function isName(text: string): boolean {
  return text !== "." && text !== ".." && !(sep === "\\" ? /[\0\\:]/ : /\0/).test(text);
}

function contains(folder: string, path: string): boolean {
  const way = relative(folder, path);
  return way !== ".." && !way.startsWith(`..${sep}`) && !isAbsolute(way);
}

function refusal(): Error {
  return Object.assign(new Error("The path leads out of the phone's folders"), { code: "EACCES" });
}
