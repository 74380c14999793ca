import { randomUUID } from "node:crypto";
import { renameSync, type Stats } from "node:fs";
import { access, constants, open, rm, stat, writeFile } from "node:fs/promises";
import { dirname, join } from "node:path";
import { onDisk } from "./disk-paths.ts";
import { takeFreeName } from "./free-name.ts";
import { whenFree } from "./when-free.ts";

type Data = string | Uint8Array | AsyncIterable<Uint8Array>;

const unfinished = /^\.paperlon-[0-9a-f-]{36}\.new$/;

/** Whether a host that was killed may have left this file behind. */
export function isUnfinished(name: string): boolean {
  return unfinished.test(name);
}

interface Replacement {
  /** Who may use the file, if there is none yet. */
  mode?: number;
  /** Calls `replace`, or leaves everything as it was. Nothing in this process comes in between. */
  commit?: (replace: () => void) => void;
}

/** Writes a file in the place of another, or where there is none. */
export async function replaceFile(
  path: string,
  data: Data,
  { mode, commit = (replace) => replace() }: Replacement = {},
): Promise<Stats> {
  const old = await stat(onDisk(path)).catch(() => undefined);
  // Renaming would pass over a write protection.
  if (old) await access(onDisk(path), constants.W_OK);
  const { info } = await writeBeside(path, data, old ?? { mode }, (fresh) =>
    commit(() => renameSync(onDisk(fresh), onDisk(path))),
  );
  return info;
}

/** Writes a new file under the wanted name, or one like it that is free. */
export async function createFile(wanted: string, data: Data) {
  const { info, placed } = await writeBeside(wanted, data, {}, (fresh) =>
    takeFreeName(fresh, wanted),
  );
  return { info, path: placed };
}

/**
 * Writes a file beside its place, which it takes in one step when it is whole: whatever happens,
 * there is the old file or the new one.
 */
async function writeBeside<T>(
  path: string,
  data: Data,
  { mode, uid = -1, gid = -1 }: { mode?: number | undefined; uid?: number; gid?: number },
  place: (fresh: string) => T,
): Promise<{ info: Stats; placed: T }> {
  const fresh = join(dirname(path), `.paperlon-${randomUUID()}.new`);
  const file = await open(onDisk(fresh), "wx", mode && 0o600);
  try {
    let info: Stats;
    try {
      await writeFile(file, data);
      if (mode) {
        // Only the administrator gives files away, but anybody may to a group of theirs.
        await file.chown(uid, gid).catch(() => file.chown(-1, gid).catch(() => undefined));
        await file.chmod(mode);
      }
      await file.sync();
      info = await file.stat();
    } finally {
      await file.close();
    }
    const placed = await whenFree(() => place(fresh));
    await flushFolder(dirname(path));
    return { info, placed };
  } finally {
    // What Windows still holds back goes with a later walk.
    await whenFree(() => rm(onDisk(fresh), { force: true })).catch(() => undefined);
  }
}

/** Makes a rename outlast a power failure, on the systems that let a folder be flushed. */
async function flushFolder(path: string): Promise<void> {
  const folder = await open(onDisk(path)).catch(() => undefined);
  await folder?.sync().catch(() => undefined);
  await folder?.close();
}
