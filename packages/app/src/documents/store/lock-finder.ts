import { findPasswordNeed, needsPassword } from "@paperlon/engine";
import { documentsPath, type FileInfo, files, Queue } from "@paperlon/platform";
import { isSameFile } from "./file-model.ts";

export interface LockAnswer {
  readonly file: FileInfo;
  /** The empty password doesn't open the file. */
  readonly isLock: boolean;
}

export const memoryPath = `${documentsPath}/locks.json` as const;
/** The browser has few connections to the host, and the page needs some of them. */
const lanes = 2;
/** Files whose ends are read at once, and how much of each: what is asked for first. */
const batchSize = 64;
const endLength = 2 ** 14;

interface Question {
  readonly file: FileInfo;
  /** Takes the answer, or nothing where the file can't be read now. */
  readonly settle: (answer: LockAnswer | undefined) => void;
}

/** Finds out which PDFs need a password, and remembers it for as long as they don't change. */
export class LockFinder {
  /** What earlier runs found out, by path, as far as nobody has asked for it yet. */
  readonly #remembered = readMemory();
  readonly #known = new Map<string, LockAnswer>();
  readonly #waiting: Question[] = [];
  #busyLanes = 0;
  /** Files whose ends don't settle it are read whole, one after the other. */
  readonly #wholeFiles = new Queue();
  readonly #delay: number;
  #saving: ReturnType<typeof setTimeout> | undefined;

  /** @param delay the time after which new answers are kept, in milliseconds */
  constructor(delay = 3000) {
    this.#delay = delay;
  }

  /** Reports what is known at once, and the rest as it is found out. */
  async find(
    files: readonly FileInfo[],
    report: (answers: readonly LockAnswer[]) => void,
  ): Promise<void> {
    const remembered = await this.#remembered;
    const answers: LockAnswer[] = [];
    const unknown: FileInfo[] = [];
    for (const file of files) {
      const known = this.#known.get(file.path) ?? remembered.get(file.path);
      remembered.delete(file.path);
      if (known && isSameFile(known.file, file)) {
        this.#known.set(file.path, known);
        answers.push(known);
      } else {
        unknown.push(file);
      }
    }
    if (answers.length > 0) report(answers);
    const found = unknown.map(async (file) => {
      const answer = await new Promise<LockAnswer | undefined>((settle) => {
        this.#waiting.push({ file, settle });
      });
      if (answer) report([answer]);
    });
    while (this.#busyLanes < lanes && this.#waiting.length > 0) void this.#work();
    await Promise.all(found);
  }

  /** Forgets the files that nobody asked about in this run. */
  async forgetOthers(): Promise<void> {
    const remembered = await this.#remembered;
    if (remembered.size > 0) this.#saveLater();
    remembered.clear();
  }

  async #work(): Promise<void> {
    this.#busyLanes++;
    while (this.#waiting.length > 0) {
      const batch = this.#waiting.splice(0, batchSize);
      const paths = batch.map(({ file }) => file.path);
      const ends = await files.readEnds(paths, endLength).catch(() => []);
      for (const [index, question] of batch.entries()) await this.#look(question, ends[index]);
    }
    this.#busyLanes--;
  }

  async #look(question: Question, end: Uint8Array = new Uint8Array()): Promise<void> {
    const { path, size } = question.file;
    // It can't be read now, or would have to be fetched from a cloud.
    if (size > 0 && end.length === 0) return question.settle(undefined);
    const endStart = size - end.length;
    const read = async (from: number, to: number) =>
      from < endStart
        ? files.readRange(path, from, to)
        : end.subarray(from - endStart, to - endStart);
    const isSettled = await this.#settle(question, () => findPasswordNeed({ size, read }));
    if (isSettled) return;
    void this.#wholeFiles.run(() =>
      this.#settle(question, async () => needsPassword(await files.read(path))),
    );
  }

  async #settle(
    { file, settle }: Question,
    find: () => Promise<boolean | undefined>,
  ): Promise<boolean> {
    try {
      const isLock = await find();
      if (isLock === undefined) return false;
      const answer = { file, isLock };
      this.#known.set(file.path, answer);
      settle(answer);
      this.#saveLater();
    } catch {
      // Whoever asks later gets an answer.
      settle(undefined);
    }
    return true;
  }

  #saveLater(): void {
    this.#saving ??= setTimeout(async () => {
      this.#saving = undefined;
      const answers = [...(await this.#remembered).values(), ...this.#known.values()];
      const rows = answers.map(({ file, isLock }) => [file.path, file.size, file.modified, isLock]);
      const text = JSON.stringify(rows);
      await files.writeOwn(memoryPath, new TextEncoder().encode(text)).catch(() => undefined);
    }, this.#delay);
  }
}

async function readMemory(): Promise<Map<string, LockAnswer>> {
  try {
    const rows: [string, number, number, boolean][] = JSON.parse(
      new TextDecoder().decode(await files.read(memoryPath)),
    );
    return new Map(
      rows.map(([path, size, modified, isLock]) => [
        path,
        { file: { path, size, modified }, isLock },
      ]),
    );
  } catch {
    // Missing or damaged: everything is found out anew.
    return new Map();
  }
}
