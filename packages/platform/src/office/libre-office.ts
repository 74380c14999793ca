import { type ChildProcessByStdio, spawn } from "node:child_process";
import { once } from "node:events";
import { join } from "node:path";
import type { Readable, Writable } from "node:stream";
import { fileURLToPath } from "node:url";
import type { DocumentHeader, PdfHeader } from "./messages.ts";

/** What runs in LibreOffice's process. */
const scripts = fileURLToPath(new URL("libre-office", import.meta.url));

export interface Program {
  /** Where LibreOffice lies. */
  readonly folder: string;
  /** The paths of fonts for it. */
  readonly fonts: readonly string[];
}

/** The PDF is empty when LibreOffice refuses the document. */
export interface Conversion {
  readonly pdf: Buffer;
  /** What LibreOffice complained of. */
  readonly complaints: string;
}

/** LibreOffice doesn't give back all of its memory, so it takes no more than this. */
const mostDocuments = 100;

/** How much of its last lines is kept, in characters. */
const longestReport = 2_000;

/** LibreOffice in a process of its own. Whatever a document does to it, it sees no other file. */
export class LibreOffice {
  /** Fails when LibreOffice doesn't start. */
  readonly started: Promise<unknown>;
  readonly #process: ChildProcessByStdio<Writable, Readable, Readable>;
  readonly #output: AsyncIterator<Buffer>;
  /** Fails where the system doesn't start it. */
  readonly #closed: Promise<unknown>;
  #report = "";
  #rest: Buffer = Buffer.alloc(0);
  #count = 0;
  #isOver = false;

  /** @param longestStart when to give up its start, in milliseconds */
  constructor({ folder, fonts }: Program, longestStart: number) {
    const isStable = process.allowedNodeEnvironmentFlags.has("--permission");
    const flags = [
      // Compiles fast rather than well, which halves the time to the first document.
      "--liftoff-only",
      isStable ? "--permission" : "--experimental-permission",
      "--allow-worker",
      "--no-warnings",
      ...[join(folder, "*"), join(scripts, "*"), ...fonts].map((path) => `--allow-fs-read=${path}`),
    ];
    const options = [folder, `${mostDocuments}`, ...fonts];
    this.#process = spawn(process.execPath, [...flags, join(scripts, "process.mjs"), ...options], {
      // The last one only tells it when this process has ended.
      stdio: ["pipe", "pipe", "pipe", "pipe"],
      env: {},
    }) as ChildProcessByStdio<Writable, Readable, Readable>;
    this.#closed = once(this.#process, "close");
    this.#closed.catch(() => undefined);
    this.#process.stderr.setEncoding("utf8").on("data", (text) => {
      this.#report = `${this.#report}${text}`.slice(-longestReport);
    });
    // Whoever waits for an answer hears that it has ended.
    for (const event of ["error", "exit"]) this.#process.on(event, () => this.end());
    this.#process.stdin.on("error", () => undefined);
    this.#output = this.#process.stdout[Symbol.asyncIterator]();
    const timer = setTimeout(() => this.end(), longestStart);
    this.started = this.#receive().finally(() => clearTimeout(timer));
    this.started.catch(() => undefined);
  }

  /** Whether it takes another document. */
  get isReady(): boolean {
    return !this.#isOver && this.#count < mostDocuments;
  }

  /** Turns a document into a PDF, one at a time. Fails when LibreOffice ends over it. */
  async convert(kind: string, document: Uint8Array): Promise<Conversion> {
    this.#count++;
    const content: DocumentHeader = { kind, size: document.length };
    const header = Buffer.from(JSON.stringify(content));
    const length = Buffer.alloc(4);
    length.writeUInt32LE(header.length);
    for (const part of [length, header, document]) this.#process.stdin.write(part);
    return this.#receive();
  }

  end(): void {
    this.#isOver = true;
    this.#process.kill("SIGKILL");
  }

  async #receive(): Promise<Conversion> {
    const length = (await this.#read(4)).readUInt32LE();
    const { size, complaints }: PdfHeader = JSON.parse(`${await this.#read(length)}`);
    return { pdf: await this.#read(size), complaints };
  }

  async #read(size: number): Promise<Buffer> {
    const parts: Buffer[] = [];
    for (let missing = size; missing > 0; ) {
      if (this.#rest.length === 0) {
        const { value, done } = await this.#output.next();
        if (done) {
          this.end();
          await this.#closed;
          throw new Error(`LibreOffice has ended: ${this.#report}`);
        }
        this.#rest = value;
      }
      const part = this.#rest.subarray(0, missing);
      this.#rest = this.#rest.subarray(part.length);
      missing -= part.length;
      parts.push(part);
    }
    return Buffer.concat(parts);
  }
}
