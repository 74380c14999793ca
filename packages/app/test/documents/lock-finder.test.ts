/*
 * Runs LockFinder against real files to check what it answers, what it reads and what it keeps at
 * memoryPath for the next run. Two finders made one after the other stand for two runs of the
 * application, and the kept rows are what passes between them. A spy on readEnds shows which files
 * had to be read.
 */
import { type FileInfo, files } from "@paperlon/platform";
import { expect, test, vi } from "vitest";
import { makePdf } from "../../../../tools/testing/files.ts";
import { type LockAnswer, LockFinder, memoryPath } from "../../src/documents/store/lock-finder.ts";
import { eventually, inStorage, useLibrary } from "./library.ts";

const library = useLibrary();

/** Starts a finder like a new run of the application does. Gives what it answers by name. */
function startFinder() {
  const answers: Record<string, boolean> = {};
  const finder = new LockFinder(50);
  const report = (found: readonly LockAnswer[]) => {
    // The first 20 characters are the storage path and its slash, which leaves names like
    // plain.pdf.
    for (const { file, isLock } of found) answers[file.path.slice(20)] = isLock;
  };
  const find = (files: readonly FileInfo[]) => finder.find(files, report);
  return { answers, find, forgetOthers: () => finder.forgetOthers() };
}

function waitForMemoryOf(paths: string[]): Promise<void> {
  return eventually(async () => {
    const rows: [path: string][] = JSON.parse(
      new TextDecoder().decode(await files.read(memoryPath)),
    );
    // Both sides are sorted because the order of the rows doesn't matter here.
    expect(rows.map(([path]) => path).toSorted()).toEqual(paths.toSorted());
  });
}

test("what needs a password is found out once, and again when the file changes", async () => {
  const read = vi.spyOn(files, "readEnds");
  const names = ["plain.pdf", "locked.pdf", "damaged.pdf"];
  library.write("plain.pdf", makePdf([]));
  library.write("locked.pdf", makePdf([], "secret"));
  library.write("damaged.pdf", "%PDF-1.7 and no more");
  const found = await Promise.all(names.map((name) => files.stat(inStorage(name))));
  // It has the size and time of plain.pdf but no file behind it. It must get neither an answer nor
  // a row.
  const gone = { ...found[0]!, path: inStorage("gone.pdf") };

  const first = startFinder();
  await first.find([gone, ...found.map((file) => file!)]);
  expect(first.answers).toEqual({ "plain.pdf": false, "locked.pdf": true, "damaged.pdf": false });
  // The second finder must not start before the rows are written, or it would have to read
  // plain.pdf again.
  await waitForMemoryOf(names.map(inStorage));

  read.mockClear();
  // Another time than the kept one makes the row of locked.pdf stale, so this is the one path that
  // is read again.
  const changed = { ...found[1]!, modified: 0 };
  const second = startFinder();
  await second.find([found[0]!, changed]);
  expect(second.answers).toEqual({ "plain.pdf": false, "locked.pdf": true });
  expect(read.mock.calls.map(([paths]) => paths)).toEqual([[changed.path]]);

  // The second finder was never asked about damaged.pdf, so that row goes.
  await second.forgetOthers();
  await waitForMemoryOf([found[0]!.path, changed.path]);
});
