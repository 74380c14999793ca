import { open, stat } from "node:fs/promises";
import { Queue } from "../queue.ts";
import { onDisk } from "./disk-paths.ts";

/** Those with folders that a cloud keeps: whatever is read there is fetched first, and whole. */
const systems: readonly string[] = ["darwin", "win32"];

/** Tells files that only a cloud has: they have no blocks on the disk. */
export class CloudFiles {
  /** By drive, whether a file got its blocks by being read. On some drives none ever has any. */
  readonly #drives = new Map<number, boolean>();
  readonly #queue = new Queue();

  /**
   * Whether a file is one of them. The first one without blocks is read to find out.
   * @param short the size up to which none counts: small files may have no blocks though they are there
   */
  async has(path: string, short: number): Promise<boolean> {
    if (!systems.includes(process.platform)) return false;
    const { size, blocks, dev } = await stat(onDisk(path));
    if (size <= short || blocks > 0) return false;
    return this.#queue.run(async () => {
      const known = this.#drives.get(dev);
      if (known !== undefined) return known;
      const file = await open(onDisk(path));
      try {
        await file.read({ buffer: Buffer.alloc(1) });
        this.#drives.set(dev, (await file.stat()).blocks > 0);
      } finally {
        await file.close();
      }
      return false;
    });
  }
}
