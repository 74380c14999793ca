import { rm, stat } from "node:fs/promises";
import { onDisk } from "../files/disk-paths.ts";
import { type FileInfo, temporaryPath } from "../files/messages.ts";
import type { PhoneFolders } from "../files/phone-folders.ts";
import { describe, walk } from "../files/walk.ts";
import { replaceFile } from "../files/write-file.ts";

const home = `${temporaryPath}/office`;

/** Counts up when PDFs come out otherwise, which drops those from before. */
const edition = 4;

/** In bytes. */
const mostKept = 500e6;

/** The PDFs that documents were turned into, while those stay as they are. */
export class KeptPdfs {
  readonly #folders: PhoneFolders;

  constructor(folders: PhoneFolders) {
    this.#folders = folders;
  }

  /** Where the PDF lies: under the document's own path, in a folder for its size and time. */
  locate({ path, size, modified }: FileInfo): string {
    return `${home}/${edition}-${size}-${modified}${path}`;
  }

  async has(document: FileInfo): Promise<boolean> {
    return this.#folders.find(this.locate(document)).then(
      () => true,
      () => false,
    );
  }

  async keep(document: FileInfo, pdf: Buffer): Promise<void> {
    await replaceFile(await this.#folders.findOwn(this.locate(document)), pdf);
  }

  /** Removes those of documents that are gone or have changed, and the oldest of too many. */
  async sweep(): Promise<void> {
    const folder = await this.#folders.find(home).catch(() => undefined);
    if (!folder) return;
    const pdfs: FileInfo[] = [];
    for await (const { files } of walk(folder, home, { skip: [], endings: [], closed: "" })) {
      pdfs.push(...files);
    }
    pdfs.sort((a, b) => b.modified - a.modified);
    let total = 0;
    const left = new Set<string>();
    const needed = new Set<string>();
    for (const pdf of pdfs) {
      const [version] = pdf.path.slice(home.length + 1).split("/", 1);
      const path = pdf.path.slice(`${home}/${version}`.length);
      const isKept = total < mostKept && (await this.#isCurrent(path, pdf.path));
      if (isKept) total += pdf.size;
      (isKept ? needed : left).add(version);
    }
    for (const version of left) {
      // A copy has the size and the time of its original, and so the same folder.
      if (needed.has(version)) continue;
      await rm(onDisk(`${folder}/${version}`), { recursive: true, force: true });
    }
  }

  async #isCurrent(path: string, pdf: string): Promise<boolean> {
    try {
      const info = await stat(onDisk(await this.#folders.find(path)));
      return this.locate(describe(path, info)) === pdf;
    } catch {
      return false;
    }
  }
}
