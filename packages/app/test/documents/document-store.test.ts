/*
 * Checks the list of documents and what is kept beside it, the bookmarks and opening times. Files
 * are mostly written for real, `initAll` scans them into the list, and the holders in `registry`
 * are asked for the outcome. Where the moment matters, `files.walk` is replaced, so that the test
 * decides what a scan finds and what happens meanwhile. Locks and published lists arrive later
 * than the call that causes them, hence `eventually`.
 */
import { existsSync, rmSync, utimesSync } from "node:fs";
import {
  FileError,
  type FileInfo,
  files,
  openingTimes,
  settings,
  sharedPath,
} from "@paperlon/platform";
import { describe, expect, test, vi } from "vitest";
import { makePdf } from "../../../../tools/testing/files.ts";
import { AllFileCubit, valueCubit } from "../../src/documents/store/all-file-cubit.ts";
import { PdfCubit } from "../../src/documents/store/file-cubits.ts";
import { FileModel } from "../../src/documents/store/file-model.ts";
import { FileSystemManager } from "../../src/documents/store/file-system-manager.ts";
import { NamesakeCubit } from "../../src/documents/store/namesakes.ts";
import { renameWithOriginal } from "../../src/documents/store/rename-with-original.ts";
import { Global } from "../../src/global.ts";
import { registry } from "../../src/state/holders.ts";
import { eventually, inStorage, useLibrary } from "./library.ts";

const library = useLibrary();

/**
 * Asked for at each use, so that no test holds on to an instance from an earlier one.
 */
const all = () => registry.get(AllFileCubit);
const pdfs = () => registry.get(PdfCubit);
/**
 * Cuts off the storage folder that `inStorage` puts in front, 20 characters long, so that names
 * compare with the short paths used here.
 */
const names = (list: readonly FileModel[]) => list.map(({ file }) => file.path.slice(20));
/**
 * The exclamation mark only quiets the compiler: for a path that isn't listed this gives
 * undefined.
 */
const find = (path: string) => all().state.find(({ file }) => file.path === inStorage(path))!;
const info = (path: string, size = 1): FileInfo => ({ path: inStorage(path), size, modified: 1 });
const model = (path: string) => new FileModel({ id: path, file: info(path) });

test("a scan lists the documents by kind and leaves out what is none of the user's", async () => {
  // "Movies2" is listed although "Movies" is skipped, so folders are compared by their whole name.
  // "a.PDF" shows that the case of the ending doesn't matter, and "pdf" is a name without any
  // ending.
  const listed = ["Movies2/b.pdf", "a.PDF", "c.docx", "d.xls", "e.pptx"];
  const others = ["Android/data/x.pdf", "Movies/x.pdf", "a.pdf.zip", "image.png", "pdf"];
  const noted = ["~$c.docx", "._a.PDF"];
  const deleted = [".Trash-1000/files/x.pdf", "$RECYCLE.BIN/S-1/x.pdf", ".trashed-17-x.pdf"];
  for (const path of [...listed, ...others, ...noted, ...deleted]) library.write(path);
  library.write("locked.pdf", makePdf([], "secret"));
  await settings.set("fileSave", [inStorage("c.docx")]);

  await all().initAll();
  expect(names(all().state).toSorted()).toEqual([...listed, "locked.pdf"].toSorted());
  expect(names(valueCubit("pdf").state)).toHaveLength(3);
  // The list is ordered by kind: its first three are the PDFs, whose own order is left open, so
  // only the rest is compared.
  expect(names(all().state).slice(3)).toEqual(["c.docx", "d.xls", "e.pptx"]);
  expect(find("c.docx").isBookmark).toBe(true);
  // Whether a document is locked is found out after the scan has finished, so the record changes
  // later.
  await eventually(() => expect(find("locked.pdf").isLock).toBe(true));
  // Nobody can open this one, with or without a password.
  expect(find("a.PDF").isLock).toBe(false);
});

test("a locked document in a cloud isn't fetched, and shows its lock once it is there", async () => {
  library.write("locked.pdf", makePdf([], "secret"));
  const fetch = vi.spyOn(files, "readRange");
  // An empty piece stands for a file whose content isn't on this device. `readRange` is only
  // watched, as calling it would fetch the file.
  const look = vi.spyOn(files, "readEnds").mockResolvedValue([new Uint8Array()]);
  const scanUntil = (check: () => void) => eventually(() => all().initAll().then(check));
  // More than one look means that a later scan tries again, instead of taking the first empty
  // answer for "not locked".
  await scanUntil(() => expect(look.mock.calls.length).toBeGreaterThan(1));
  expect(fetch).not.toHaveBeenCalled();
  look.mockRestore();
  await scanUntil(() => expect(find("locked.pdf").isLock).toBe(true));
});

test("documents of one name are told apart by the folders that they don't share", async () => {
  // Maps each path to the folder that should be told with it. Both "rent.pdf" share "Invoices", so
  // the year tells them apart. For "list.docx", "b" alone would fit two of them, so these get
  // "a/b" and "c/b". "Home/plan.pdf" lies in the shared folder itself and gets none.
  const folders = {
    "2023/Invoices/rent.pdf": "2023",
    "2024/Invoices/rent.pdf": "2024",
    "Home/2024/plan.pdf": "2024",
    "Home/plan.pdf": undefined,
    "Home/alone.pdf": undefined,
    "a/list.docx": "a",
    "a/b/list.docx": "a/b",
    "c/b/list.docx": "c/b",
    "Work/cv.pdf": undefined,
    "Work/Work/cv.pdf": "Work",
  };
  for (const path of Object.keys(folders)) library.write(path);
  await all().initAll();
  const tell = (path: string) => registry.get(NamesakeCubit).tellingFolder(inStorage(path));
  const told = Object.keys(folders).map((path) => [path, tell(path)]);
  expect(Object.fromEntries(told)).toEqual(folders);

  // A new namesake also changes what is told of a document that was listed before and hasn't
  // changed itself.
  library.write("Travel/alone.pdf");
  await all().initAll();
  await eventually(() => expect(tell("Home/alone.pdf")).toBe("Home"));
});

test("a second scan keeps the records it finds again, and follows what changed on disk", async () => {
  for (const path of ["kept.pdf", "changed.pdf", "gone.pdf"]) library.write(path);
  await all().initAll();
  const [kept, changed] = [find("kept.pdf"), find("changed.pdf")];
  library.write("changed.pdf", "longer than before");
  library.write("new.pdf");
  rmSync(library.real("gone.pdf"));

  await all().initAll();
  // The very same object, not just an equal one. The changed file keeps only its id and takes the
  // new size, 18 for the 18 letters written above.
  expect(find("kept.pdf")).toBe(kept);
  expect(find("changed.pdf")).toMatchObject({ id: changed.id, file: { size: 18 } });
  expect(names(all().state).toSorted()).toEqual(["changed.pdf", "kept.pdf", "new.pdf"]);
});

describe("while a scan runs", () => {
  /** Replaces the walk by one that gives a batch of files, and then does as told. */
  function walk(found: FileInfo[], meanwhile: (unreadable: (folder: string) => void) => void) {
    return vi.spyOn(files, "walk").mockImplementation(async function* (_folder, _skip, options) {
      yield [];
      // Runs when the scan asks for more after the empty batch, so the changes fall in the middle
      // of it. What is yielded next is then older than the list.
      meanwhile((folder) => options!.onUnreadable!(folder));
      yield found;
    });
  }

  test("what others add stays, and what they remove or rename doesn't come back", async () => {
    for (const path of ["removed.pdf", "old.pdf", "saved.pdf"]) pdfs().addFile(model(path));
    walk([info("removed.pdf"), info("old.pdf"), info("saved.pdf")], () => {
      pdfs().removeFile(inStorage("removed.pdf"));
      pdfs().updateFile(model("old.pdf").copyWith({ file: info("renamed.pdf") }));
      pdfs().addFile(new FileModel({ id: "saved again", file: info("saved.pdf", 2) }));
      pdfs().addFile(model("added.pdf"));
    });
    await all().initAll();
    expect(names(all().state)).toEqual(["renamed.pdf", "saved.pdf", "added.pdf"]);
    // The size of 2 that was saved meanwhile wins over the 1 that the walk reports, while the id
    // of the first record stays.
    expect(find("saved.pdf")).toMatchObject({ id: "saved.pdf", file: { size: 2 } });
  });

  test("a failure or an unreadable folder removes nothing", async () => {
    for (const path of ["a.pdf", "closed/b.pdf", "closed2/c.pdf"]) pdfs().addFile(model(path));
    walk([], () => {
      throw new FileError("failed");
    });
    await expect(all().initAll()).rejects.toThrow(FileError);
    expect(all().state).toHaveLength(3);

    // "closed/b.pdf" stays, because nobody could look whether it is still there. "closed2/c.pdf"
    // only begins with the same letters, was not found by the walk and goes.
    walk([info("a.pdf")], (unreadable) => unreadable(inStorage("closed")));
    await all().initAll();
    expect(names(all().state)).toEqual(["a.pdf", "closed/b.pdf"]);
  });

  test("no other one starts", async () => {
    const walked = walk([info("a.pdf")], () => undefined);
    // All three calls settle with the one walk, so a caller can wait for a scan that somebody else
    // began.
    await Promise.all([all().initAll(), all().reloadFile(), all().initAll()]);
    expect(walked).toHaveBeenCalledTimes(1);
  });
});

test("reloads within 5 seconds of the last wait, and then are one", async () => {
  // Only these are faked, so the time between reloads moves just when the test says so.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "performance"] });
  try {
    const found = [info("a.pdf")];
    const walked = vi.spyOn(files, "walk").mockImplementation(async function* () {
      // Hands out a copy, so that adding to `found` later can't change a batch that was given
      // before.
      yield [...found];
    });
    void all().reloadFile();
    await vi.advanceTimersByTimeAsync(1000);
    found.push(info("new.pdf"));
    const reloads = Promise.all([all().reloadFile(), all().reloadFile()]);
    // The first reload was at 0 and the two others came at 1000. At 4900 they still wait, and at
    // 5100 a single walk has served both.
    await vi.advanceTimersByTimeAsync(3900);
    expect(walked).toHaveBeenCalledTimes(1);
    await vi.advanceTimersByTimeAsync(200);
    await reloads;
    expect(walked).toHaveBeenCalledTimes(2);
    expect(names(all().state)).toEqual(["a.pdf", "new.pdf"]);
  } finally {
    // Has to happen after a failure too, since other tests wait in real time.
    vi.useRealTimers();
  }
});

test("5,000 documents are published in one list, which is there at once", async () => {
  const published = vi.fn();
  all().listen(published);
  for (let i = 0; i < 5000; i++) pdfs().addFile(model(`${i}.pdf`));
  // The list can be read right after the loop, before any listener has heard of it. Listeners are
  // told once, not 5,000 times.
  expect(all().state).toHaveLength(5000);
  await eventually(() => expect(published).toHaveBeenCalled());
  expect(published).toHaveBeenCalledExactlyOnceWith(all().state);
});

test("a bookmark is kept, and follows what other tabs do", async () => {
  library.write("a.pdf");
  await all().initAll();
  await pdfs().toggleBookmark(find("a.pdf").file);
  expect(find("a.pdf").isBookmark).toBe(true);
  expect(settings.get("fileSave")).toEqual([inStorage("a.pdf")]);
  // Changing the setting directly stands for another tab: the record must follow without a scan.
  await settings.set("fileSave", []);
  expect(find("a.pdf").isBookmark).toBe(false);
});

test("a renamed document keeps its record, its bookmark and its opening time", async () => {
  for (const path of ["folder/Report.PDF", "folder/taken.pdf"]) library.write(path);
  // Dates the file to one second after 1970, which is 1000 milliseconds. An opening time above
  // that can't be the file's own date.
  utimesSync(library.real("folder/Report.PDF"), 1, 1);
  await all().initAll();
  const report = find("folder/Report.PDF");
  await pdfs().toggleBookmark(report.file);
  await FileSystemManager.markOpened(report);
  const { id, isBookmark } = find("folder/Report.PDF");
  const time = openingTimes.get(report.file.path);
  expect(time).toBeGreaterThan(1000);
  expect(isBookmark).toBe(true);

  const document = find("folder/Report.PDF");
  // "taken.pdf" already exists in that folder, so nothing is renamed and undefined says so. The
  // next call succeeds, and the ending becomes lower-case.
  expect(await FileSystemManager.renameFile(document, "taken")).toBeUndefined();
  await FileSystemManager.renameFile(document, "new");
  await all().initAll();
  expect(find("folder/new.pdf")).toMatchObject({ id, isBookmark });
  expect(openingTimes.get(inStorage("folder/new.pdf"))).toBe(time);
  expect(all().state).toHaveLength(2);
  expect(settings.get("fileSave")).toEqual([inStorage("folder/new.pdf")]);
  expect(openingTimes.get(inStorage("folder/Report.PDF"))).toBeUndefined();
});

test("a file from outside takes the listed one along that it is a copy of, or becomes one", async () => {
  // Both texts are 8 letters long and both files are named "a.pdf", so only comparing the contents
  // shows which one the received file is a copy of.
  library.write("a.pdf", "the same");
  library.write("other/a.pdf", "another.");
  library.write("taken.pdf");
  await all().initAll();
  const path = `${sharedPath}/a.pdf` as const;
  const receive = async () => {
    const file = await files.writeOwn(path, new TextEncoder().encode("the same"));
    Global.sharedFile = file;
    return new FileModel({ id: "received", file });
  };
  const received = await receive();
  // A name that the listed original can't take is refused for the received file as well, which
  // stays at its old path.
  expect(await renameWithOriginal(received, "taken")).toBeUndefined();
  expect(await files.stat(path)).toBeDefined();

  const renamed = await renameWithOriginal(received, "new");
  expect(Global.sharedFile).toEqual(renamed!.file);
  expect(renamed!.file.path).toBe(`${sharedPath}/new.pdf`);
  expect(names(all().state).toSorted()).toEqual(["new.pdf", "other/a.pdf", "taken.pdf"]);

  // No listed file matches the received one any more, as the original is now "new.pdf". The
  // received file therefore becomes a document of its own in "Download", and doing so twice under
  // one name is refused.
  const kept = await renameWithOriginal(await receive(), "newer");
  expect(kept!.file.path).toBe(inStorage("Download/newer.pdf"));
  expect(await renameWithOriginal(await receive(), "newer")).toBeUndefined();
  expect(names(all().state).toSorted()).toEqual([
    "Download/newer.pdf",
    "new.pdf",
    "other/a.pdf",
    "taken.pdf",
  ]);
  // Global state outlives the test, so it is cleared by hand.
  Global.sharedFile = undefined;
});

test("only documents that are gone leave the lists, and their bookmarks with them", async () => {
  const paths = ["deleted.pdf", "gone before.docx", "stays.pdf", "untouched.pdf"];
  for (const path of paths) library.write(path);
  await all().initAll();
  await settings.set("fileSave", paths.map(inStorage));
  rmSync(library.real("gone before.docx"));
  // Kept from before the spy: calling `files.remove` inside the replacement would call the
  // replacement again.
  const { remove } = files;
  vi.spyOn(files, "remove").mockImplementation(async (path) => {
    if (path === inStorage("stays.pdf")) throw new FileError("denied");
    await remove(path);
  });

  // False because "stays.pdf" couldn't be removed, yet the others are still dealt with. The file
  // that had vanished before leaves the list like the deleted one.
  expect(await FileSystemManager.deleteListFile(paths.slice(0, 3).map(find))).toBe(false);
  expect(existsSync(library.real("deleted.pdf"))).toBe(false);
  expect(names(all().state).toSorted()).toEqual(["stays.pdf", "untouched.pdf"]);
  expect(settings.get("fileSave")).toEqual(["stays.pdf", "untouched.pdf"].map(inStorage));
  expect(await FileSystemManager.deleteFile(find("untouched.pdf"))).toBe(true);
});
