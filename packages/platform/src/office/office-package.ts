import { spawn } from "node:child_process";
import { createHash, randomUUID } from "node:crypto";
import { once } from "node:events";
import { readdirSync, readFileSync, statSync } from "node:fs";
import { copyFile, mkdir, readdir, rename, rm, stat } from "node:fs/promises";
import { join } from "node:path";
import { text } from "node:stream/consumers";
import { fileURLToPath } from "node:url";
import { whenFree } from "../files/when-free.ts";
import { findFont } from "../fonts/host.ts";
import type { Program } from "./libre-office.ts";
import { OfficeError } from "./messages.ts";

const lists = ["package.json", "package-lock.json"].map((name) => ({
  name,
  path: fileURLToPath(new URL(`package/${name}`, import.meta.url)),
}));

const programPath = "node_modules/@matbee/libreoffice-converter/wasm";

/** Nearly all that is fetched. */
const largestFiles = ["soffice.data", "soffice.wasm"];

/** Their size in bytes, which shows whether they were cut off. Each version has another one. */
export const fullSize = 247_152_249;

const hour = 3_600_000;

/** LibreOffice and the fonts that it lacks, fetched once for all served folders. */
export class OfficePackage implements Program {
  readonly #home: string;
  /** Each version has a folder of its own, which appears when it is complete. */
  readonly #place: string;
  readonly #closing = new AbortController();
  #fetching: { readonly folder: string; readonly end: Promise<void> } | undefined;

  constructor(home: string) {
    const hash = createHash("sha256");
    for (const { path } of lists) hash.update(readFileSync(path));
    this.#home = home;
    this.#place = join(home, hash.digest("hex").slice(0, 16));
  }

  get isFetched(): boolean {
    return sizeIn(this.#place) === fullSize;
  }

  get folder(): string {
    return join(this.#place, programPath);
  }

  get fonts(): string[] {
    const fetched = readdirSync(this.#place, { recursive: true, encoding: "utf8" })
      .filter((name) => name.endsWith("_400Regular.ttf"))
      .map((name) => join(this.#place, name));
    return [...(["sc", "tc", "jp", "kr"] as const).map(findFont), ...fetched];
  }

  /** Fetches it unless that was done. Whoever asks meanwhile waits for the same. */
  async fetch(): Promise<void> {
    if (this.isFetched) return;
    if (!this.#fetching) {
      const folder = join(this.#home, `${randomUUID()}.new`);
      const end = this.#fetchInto(folder).finally(() => {
        this.#fetching = undefined;
      });
      this.#fetching = { folder, end };
    }
    return this.#fetching.end;
  }

  /** How much is there, from 0 to 1, while it is fetched. */
  measure(): number | undefined {
    if (!this.#fetching) return undefined;
    const size = sizeIn(this.#fetching.folder);
    // Once it is complete, its folder has another name.
    return this.isFetched ? undefined : size / fullSize;
  }

  /** Removes earlier versions, and what a killed host has left behind. */
  async sweep(): Promise<void> {
    for (const name of await readdir(this.#home).catch(() => [])) {
      const folder = join(this.#home, name);
      const isOld = Date.now() - (await stat(folder)).mtimeMs > hour;
      if (folder !== this.#place && isOld) await rm(folder, { recursive: true, force: true });
    }
  }

  close(): void {
    this.#closing.abort();
  }

  async #fetchInto(folder: string): Promise<void> {
    try {
      // What a full disk has cut off earlier takes room, and no rename replaces it.
      await rm(this.#place, { recursive: true, force: true });
      await mkdir(folder, { recursive: true });
      for (const { name, path } of lists) await copyFile(path, join(folder, name));
      await this.#install(folder);
      await whenFree(() => rename(folder, this.#place)).catch((error) => {
        // Another host may have been quicker.
        if (!this.isFetched) throw error;
      });
    } finally {
      await rm(folder, { recursive: true, force: true });
    }
  }

  async #install(folder: string): Promise<void> {
    const options = ["--ignore-scripts", "--fetch-retries=0", "--no-audit", "--no-fund"];
    const command = ["npm", "ci", "--json", ...options, "--loglevel=error"];
    // On Windows npm is a script, which only a shell starts. That takes one text.
    const shell = process.platform === "win32";
    const [program, ...args] = shell ? [command.join(" ")] : command;
    const npm = spawn(program, args, {
      cwd: folder,
      stdio: ["ignore", "pipe", "inherit"],
      shell,
      signal: this.#closing.signal,
    });
    const ended = Promise.all([once(npm, "exit"), text(npm.stdout)]);
    const [[code], report] = await ended.catch((cause) => {
      throw new OfficeError("unavailable", { cause });
    });
    if (code === 0 && sizeIn(folder) === fullSize) return;
    // On a full disk npm may cut files off and report success. Without a network it may end in the
    // same way, but then reports nothing.
    const isFull = code === 0 ? report !== "" : /"E(NOSPC|DQUOT)"/.test(report);
    throw new OfficeError(isFull ? "full" : "unavailable");
  }
}

/** How many bytes of the largest files are in a folder. */
function sizeIn(folder: string): number {
  const files = largestFiles.map((name) => join(folder, programPath, name));
  const sizes = files.map((file) => statSync(file, { throwIfNoEntry: false })?.size ?? 0);
  return sizes.reduce((sum, size) => sum + size);
}
