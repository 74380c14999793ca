import { randomUUID } from "node:crypto";
import { renameSync, type Stats } from "node:fs";
import { access, constants, open, rm, stat, writeFile } from "node:fs/promises";
import { dirname, join } from "node:path";

const unfinished = /^\.paperlon-[0-9a-f-]{36}\.new$/;

/** Whether a host that was killed may have left this file behind. */
export function isUnfinished(name: string): boolean {
  return unfinished.test(name);
}

/**
 * Writes a file beside the old one and renames it into place, so that whatever happens there is
 * the old file or the new one, whole.
 */
export async function replaceFile(
  path: string,
  data: string | AsyncIterable<Uint8Array>,
  mode?: number,
): Promise<Stats> {
  const old = await stat(path).catch(() => undefined);
  // Renaming would pass over a write protection.
  if (old) await access(path, constants.W_OK);

  const fresh = join(dirname(path), `.paperlon-${randomUUID()}.new`);
  const file = await open(fresh, "wx", old ? 0o600 : mode);
  try {
    let info: Stats;
    try {
      await writeFile(file, data);
      if (old) await file.chmod(old.mode);
      await file.sync();
      info = await file.stat();
    } finally {
      await file.close();
    }
    // Files take their names in synchronous steps, here and in renameFile: none comes between
    // another's check and its rename.
    renameSync(fresh, path);
    await flushFolder(dirname(path));
    return info;
  } catch (error) {
    await rm(fresh, { force: true });
    throw error;
  }
}

/** Makes a rename outlast a power failure, on the systems that let a folder be flushed. */
async function flushFolder(path: string): Promise<void> {
  const folder = await open(path).catch(() => undefined);
  await folder?.sync().catch(() => undefined);
  await folder?.close();
}
