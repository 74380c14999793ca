import { equalBytes } from "@paperlon/engine";
import { type FileInfo, Queue } from "@paperlon/platform";
import { type OpenDocument, openDocument } from "../open-document.ts";
import { FilePdf } from "./file-pdf.ts";
import { describeFailure, type PdfDocumentLoadFailedDetails } from "./load-failure.ts";

/** `isRetry`: the file is the same as before, with another password. */
export interface LoadListener {
  /** A file was read and takes the place of what is shown. */
  onLoading(isRetry: boolean): void;
  onLoaded(document: OpenDocument): void;
  /** The file has changed, and takes the place of what is shown without anything between them. */
  onRenewed(document: OpenDocument): void;
  onFailed(details: PdfDocumentLoadFailedDetails, isRetry: boolean): void;
}

export interface WriteOptions {
  /** Leaves to the next time what people do while it writes. */
  readonly isOnce?: boolean;
}

/** How soon a look at the file follows when nothing says that it has changed, in milliseconds. */
const checkDelay = 500;

/** How soon a file is looked at again that somebody may still be writing, in milliseconds, and how often. */
const renewalDelay = 1000;
const mostRenewals = 10;

const compareSize = 2 ** 20;

/** Opens the file that is asked for, and again when it or its password has changed. */
export class DocumentLoader {
  readonly #listener: LoadListener;
  /** Where the document lies, and where the application last said so. */
  #path = "";
  #givenPath = "";
  /** The application's password, and the one in use: people may have typed another. */
  #givenPassword = "";
  #password = "";
  /** The application has given a password that wasn't tried yet. */
  #isPasswordNew = false;
  #source: FilePdf | undefined;
  #document: OpenDocument | undefined;
  /** The last look at the file; an earlier one says nothing any more. */
  #check: FilePdf | undefined;
  #checkTimer: ReturnType<typeof setTimeout> | undefined;
  #loading: AbortController | undefined;
  #hasFailed = false;
  /** The changed file that is being opened, or that could not be, beside the document that is shown. */
  #renewal: FilePdf | undefined;
  #renewalCount = 0;
  readonly #writing = new Queue();

  constructor(listener: LoadListener) {
    this.#listener = listener;
  }

  /** Called as often as the application likes. */
  show(path: string, password: string): void {
    const isNewPath = path !== this.#givenPath && path !== this.#path;
    const isNewPassword = password !== "" && password !== this.#givenPassword;
    this.#givenPath = path;
    if (isNewPath) this.#path = path;
    if (isNewPath || isNewPassword) this.#password = this.#givenPassword = password;
    if (isNewPassword) this.#isPasswordNew = true;
    if (!this.#source) {
      void this.#load(new FilePdf(path));
    } else if (isNewPath || isNewPassword) {
      void this.#compare(this.#source);
    } else {
      this.#renewalCount = 0;
      this.#compareLater(checkDelay);
    }
  }

  /** Opens the file once more, with a password that was typed. */
  retry(password: string): void {
    if (!this.#source) return;
    this.#password = password;
    void this.#load(this.#source, true);
  }

  /**
   * Writes what people did into the file. When somebody else has changed it, that stays as it is, and
   * the document goes on as a new file. Gives the file as it is then, or nothing when it lacked nothing.
   */
  writeChanges({ isOnce = false }: WriteOptions = {}): Promise<FileInfo | undefined> {
    const document = this.#document;
    return this.#writing.run(async () => {
      let written: FileInfo | undefined;
      // People may go on while a save takes its time.
      while (document?.isUnwritten && this.#document === document && this.#source) {
        const source = await this.#findAgain(this.#source);
        await document.writeChanges(async (bytes, start) => {
          written = await source.replace(bytes, start);
          if (this.#document !== document) return;
          this.#source = new FilePdf(written.path, written, bytes, start);
          if (written.path !== source.path) this.#path = written.path;
          // What is being compared is the file before.
          this.#check = undefined;
        });
        if (isOnce) break;
      }
      return written;
    });
  }

  dispose(): void {
    clearTimeout(this.#checkTimer);
    this.#checkTimer = undefined;
    this.#loading?.abort();
    this.#source = undefined;
    this.#check = undefined;
  }

  #compareLater(delay: number): void {
    this.#checkTimer ??= setTimeout(() => {
      this.#checkTimer = undefined;
      if (!this.#source) return;
      if (this.#document?.isInUse) this.#compareLater(renewalDelay);
      else void this.#compare(this.#source);
    }, delay);
  }

  async #compare(source: FilePdf): Promise<void> {
    const check = new FilePdf(this.#path);
    this.#check = check;
    const isNewPath = check.path !== source.path;
    const isLike = await check.isLike(source);
    let isSame = isLike;
    if (!isLike) {
      try {
        isSame = await this.#hasSameBytes(check, source);
      } catch {
        // What is open stays open when its file cannot be read any more.
        if (!isNewPath) return;
      }
    }
    if (this.#check !== check) return;
    const next = isLike ? source : check;
    // A copy of a file that failed gets an answer of its own.
    const isAnswered = !this.#hasFailed || !isNewPath;
    if (isSame && !this.#isPasswordNew && isAnswered) this.#source = next;
    else if (isNewPath || !this.#document) await this.#load(next);
    else if (this.#document.isUnwritten) return;
    else if (this.#isPasswordNew) await this.#load(next);
    else await this.#renew(check, this.#document);
  }

  /** Opens the changed file beside the document that is shown, which stays unless that succeeds. */
  async #renew(source: FilePdf, shown: OpenDocument): Promise<void> {
    const { signal } = this.#loading!;
    const isTried = this.#renewal && (await source.isLike(this.#renewal));
    if (isTried) return this.#renewLater();
    this.#renewal = source;
    let document: OpenDocument;
    try {
      document = await openDocument(source, this.#password, () => undefined, signal);
    } catch (failure) {
      if (signal.aborted || this.#document !== shown) return;
      // It is whole, and somebody has locked it.
      const isLocked = describeFailure(failure, this.#password).code === "password";
      if (isLocked && shown.isInUse) this.#putOff();
      else if (isLocked && !shown.isUnwritten) await this.#load(source);
      else this.#renewLater();
      return;
    }
    const isWanted = this.#renewal === source && this.#document === shown && !shown.isUnwritten;
    if (signal.aborted || !isWanted || shown.isInUse) {
      document.close();
      if (isWanted) this.#putOff();
      return;
    }
    this.#renewal = undefined;
    this.#source = source;
    this.#document = document;
    this.#listener.onRenewed(document);
  }

  /** Opens the changed file once nobody is writing in the document that is shown. */
  #putOff(): void {
    this.#renewal = undefined;
    this.#compareLater(renewalDelay);
  }

  /** Somebody may still be writing the file. */
  #renewLater(): void {
    if (this.#renewalCount === mostRenewals) return;
    this.#renewalCount += 1;
    this.#compareLater(renewalDelay);
  }

  /** The file as it is now, if nothing but its name or time is new, or else as it was. */
  async #findAgain(source: FilePdf): Promise<FilePdf> {
    const check = new FilePdf(this.#path);
    if (await check.isLike(source)) return source;
    const isSame = await this.#hasSameBytes(check, source).catch(() => false);
    if (!isSame) return source;
    if (this.#source === source) this.#source = check;
    return check;
  }

  /** Also true for what was saved last: the answer that it was written may have been lost. */
  async #hasSameBytes(check: FilePdf, source: FilePdf): Promise<boolean> {
    const bytes = await check.getPdfBytes();
    return (
      (await isEqual(bytes, await source.getPdfBytes().catch(() => undefined))) ||
      (await isEqual(bytes, this.#document?.savedBytes))
    );
  }

  async #load(source: FilePdf, isRetry = false): Promise<void> {
    this.#loading?.abort();
    this.#loading = new AbortController();
    const { signal } = this.#loading;
    this.#source = source;
    this.#document = undefined;
    this.#renewal = undefined;
    this.#hasFailed = false;
    this.#isPasswordNew = false;
    const password = this.#password;
    const onRead = () => this.#listener.onLoading(isRetry);
    let document: OpenDocument;
    try {
      document = await openDocument(source, password, onRead, signal);
    } catch (failure) {
      if (signal.aborted) return;
      this.#hasFailed = true;
      // It was given another name meanwhile, under which it is about to be opened.
      if (this.#source?.path !== this.#path) return;
      this.#listener.onFailed(describeFailure(failure, password), isRetry);
      return;
    }
    if (signal.aborted) {
      document.close();
      return;
    }
    this.#document = document;
    this.#listener.onLoaded(document);
  }
}

/** Compares in steps that don't hold up the page. */
async function isEqual(file: Blob, other: Blob | undefined): Promise<boolean> {
  if (file.size !== other?.size) return false;
  for (let start = 0; start < file.size; start += compareSize) {
    const parts = [file, other].map((one) => one.slice(start, start + compareSize).arrayBuffer());
    const [a, b] = (await Promise.all(parts)).map((part) => new Uint8Array(part));
    if (!equalBytes(a, b)) return false;
  }
  return true;
}
