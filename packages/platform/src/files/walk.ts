import { lstatSync, readdirSync, type Stats } from "node:fs";
import { rm } from "node:fs/promises";
import { join } from "node:path";
import { setImmediate } from "node:timers/promises";
import { onDisk, readFolder } from "./disk-paths.ts";
import type { FileInfo, WalkBatch } from "./messages.ts";
import { isUnfinished } from "./write-file.ts";

export interface WalkOptions {
  /** The phone's paths of folders to leave out. */
  skip: readonly string[];
  /** Lower-case endings of the wanted files, such as ".pdf". All files when empty. */
  endings: readonly string[];
  /** A real folder to leave out. */
  closed: string;
}

/** The longest time in which the host answers nobody else, in milliseconds. */
const slice = 10;
const hour = 3_600_000;

/** Lists the files below a folder, given by its real path and the phone's. Follows no links. */
export async function* walk(
  real: string,
  path: string,
  { skip, endings, closed }: WalkOptions,
): AsyncGenerator<WalkBatch> {
  let batch: WalkBatch = { files: [], unreadable: [] };
  let since = performance.now();
  const folders = [{ real, path }];
  for (let folder = folders.pop(); folder; folder = folders.pop()) {
    if (skip.includes(folder.path) || folder.real === closed) continue;
    try {
      for (const entry of await readFolder(folder.real)) {
        const { name } = entry;
        const place = { real: join(folder.real, name), path: `${folder.path}/${name}` };
        if (entry.isDirectory()) folders.push(place);
        else if (entry.isFile() && isUnfinished(name)) await removeAbandoned(place.real);
        else if (entry.isFile() && isWanted(name, endings)) {
          // One by one in this thread takes less than half the time of the thread pool.
          const info = lstatSync(onDisk(place.real), { throwIfNoEntry: false });
          if (info) batch.files.push(describe(place.path, info));
        }
        if (performance.now() - since < slice) continue;
        yield batch;
        await setImmediate();
        batch = { files: [], unreadable: [] };
        since = performance.now();
      }
    } catch (error) {
      if (folder.real === real) throw error;
      const isGone = (error as NodeJS.ErrnoException).code === "ENOENT";
      if (!isGone) batch.unreadable.push(folder.path);
    }
  }
  yield batch;
}

export function describe(path: string, info: Stats): FileInfo {
  return { path, size: info.size, modified: Math.round(info.mtimeMs) };
}

function isWanted(name: string, endings: readonly string[]): boolean {
  const lower = name.toLowerCase();
  return endings.length === 0 || endings.some((ending) => lower.endsWith(ending));
}

/**
 * Removes what a killed host left among the settings, where nobody searches: in the folder of the common
 * ones, but not below it, since the user may have named a large one, and anywhere in our own.
 */
export async function removeAllAbandoned(common: string, own: string): Promise<void> {
  for (const name of readdirSync(common).filter(isUnfinished)) {
    await removeAbandoned(join(common, name));
  }
  for await (const _ of walk(own, "", { skip: [], endings: [], closed: "" }));
}

/** A file that nobody has written to for an hour is no longer being written. */
async function removeAbandoned(path: string): Promise<void> {
  const info = lstatSync(onDisk(path), { throwIfNoEntry: false });
  if (info && Date.now() - info.mtimeMs > hour) await rm(onDisk(path), { force: true });
}
