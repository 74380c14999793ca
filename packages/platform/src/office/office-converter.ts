import { Queue } from "../queue.ts";
import { LibreOffice, type Program } from "./libre-office.ts";
import { OfficeError } from "./messages.ts";

/** In milliseconds. */
const longestConversion = 60_000;
const idleTime = 5 * 60_000;

/** Now and then LibreOffice's threads wait for each other as it starts. The next start has more time. */
const longestStart = 30_000;
const longestSecondStart = 120_000;

/** Most documents take less than this, and a new start of LibreOffice more. */
const patience = 4_000;

export interface OfficeDocument {
  /** Its extension without the dot, in lower case. */
  readonly kind: string;
  readonly data: Buffer;
  /** Whether others wait for their turn, and nobody for this one any more. */
  readonly isInTheWay: () => boolean;
}

/** Turns documents into PDFs, one at a time. */
export class OfficeConverter {
  readonly #program: Program;
  readonly #queue = new Queue();
  #office: LibreOffice | undefined;
  #idleTimer: NodeJS.Timeout | undefined;
  #isClosed = false;

  constructor(program: Program) {
    this.#program = program;
  }

  /** Has LibreOffice ready for documents that are about to come. It ends when none does. */
  start(): Promise<unknown> {
    return this.#queue.run(async () => this.#open()).catch(() => undefined);
  }

  convert(document: OfficeDocument): Promise<Buffer> {
    const converted = this.#queue.run(() => this.#convert(document));
    void this.start();
    return converted;
  }

  close(): void {
    this.#isClosed = true;
    clearTimeout(this.#idleTimer);
    this.#office?.end();
  }

  #open(time = longestStart): LibreOffice {
    if (this.#isClosed) throw new OfficeError("failed");
    if (!this.#office?.isReady) {
      this.#office?.end();
      this.#office = new LibreOffice(this.#program, time);
    }
    clearTimeout(this.#idleTimer);
    this.#idleTimer = setTimeout(() => this.#office?.end(), idleTime).unref();
    return this.#office;
  }

  async #convert(document: OfficeDocument): Promise<Buffer> {
    const { kind, data, isInTheWay } = document;
    await this.#open().started.catch(() => undefined);
    const office = this.#open(longestSecondStart);
    await office.started.catch((cause) => {
      throw new OfficeError("failed", { cause });
    });
    const since = performance.now();
    let isSlow = false;
    const watch = setInterval(() => {
      const time = performance.now() - since;
      isSlow = time > longestConversion;
      if (isSlow || (time > patience && isInTheWay())) office.end();
    }, 500);
    try {
      const { pdf, complaints } = await office.convert(kind, data);
      if (pdf.length > 0) return pdf;
      throw new OfficeError(hasPassword(kind, data, complaints) ? "password" : "unreadable");
    } catch (cause) {
      if (cause instanceof OfficeError) throw cause;
      throw new OfficeError(isSlow ? "slow" : "unreadable", { cause });
    } finally {
      clearInterval(watch);
    }
  }
}

/** What an encrypted package names its content, and what marks an encrypted presentation. */
const encryptedPackage = Buffer.from("EncryptedPackage", "utf16le");
const encryptedSlides = Buffer.from([0xdf, 0xc4, 0xd1, 0xf3]);

/** Whether a document that LibreOffice refuses is only locked. */
function hasPassword(kind: string, data: Buffer, complaints: string): boolean {
  return (
    data.includes(encryptedPackage) ||
    (kind === "ppt" && data.includes(encryptedSlides)) ||
    complaints.includes("DocumentMSPasswordRequest")
  );
}
