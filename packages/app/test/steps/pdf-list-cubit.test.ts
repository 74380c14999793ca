/*
 * Checks which PDFs the list of a tool's picker offers, in which order, and how a search narrows
 * it. Files are put into the PdfCubit of the registry, from which PdfListCubit takes them, also
 * while it is open. A test closes its list at the end.
 */
import { expect, test } from "vitest";
import { PdfCubit } from "../../src/documents/store/file-cubits.ts";
import { FileModel } from "../../src/documents/store/file-model.ts";
import { SortCubit } from "../../src/documents/store/sort-type.ts";
import { registry } from "../../src/state/holders.ts";
import { PdfListCubit } from "../../src/steps/picker/pdf-list-cubit.ts";
import { eventually, inStorage, useLibrary } from "../documents/library.ts";

useLibrary();

const file = (path: string) => ({ path: inStorage(path), size: 1, modified: 1 });
const add = (path: string, isLock = false) =>
  registry.get(PdfCubit).addFile(new FileModel({ id: path, file: file(path), isLock }));

function names({ state }: PdfListCubit): string[] {
  // Before the files are there, the state's name stands in for the ids, so one helper can compare
  // both.
  return state.name === "loaded" ? state.data.map(({ id }) => id) : [state.name];
}

test("a tool is offered the PDFs it can use, the one it was opened for first", async () => {
  add("a.pdf");
  add("Work/b.pdf", true);
  add("Work/c.pdf");
  const list = new PdfListCubit();
  const fetching = list.fetchPdf({ file: file("Work/c.pdf") });
  // Read before the promise is awaited: the loading state must be set at once, not after the first
  // step of the work.
  expect(names(list)).toEqual(["loading"]);
  await fetching;
  expect(names(list)).toEqual(["Work/c.pdf", "a.pdf", "Work/b.pdf"]);
  await list.fetchPdf({ all: false });
  // With all: false the locked Work/b.pdf drops out. No file is given this time, so Work/c.pdf
  // loses its first place. Adding unProtectedPdfs: false turns the choice round.
  expect(names(list)).toEqual(["a.pdf", "Work/c.pdf"]);
  await list.fetchPdf({ all: false, unProtectedPdfs: false });
  expect(names(list)).toEqual(["Work/b.pdf"]);
  list.close();
});

test("a tool offers the PDFs in the order of the lists", async () => {
  for (const path of ["Work/b.pdf", "a.pdf", "Work/10.pdf", "2.pdf"]) add(path);
  registry.get(SortCubit).update("nameAsc");
  const list = new PdfListCubit();
  await list.fetchPdf({ file: file("a.pdf") });
  // After the chosen file the order goes by the file's name without its folder, and numbers count
  // as numbers: 2 comes before 10, which plain text would put first.
  expect(names(list)).toEqual(["a.pdf", "2.pdf", "Work/10.pdf", "Work/b.pdf"]);
  list.close();
});

test("a search looks at folders too, holds for what is found later, and never ends empty", async () => {
  add("a.pdf");
  add("Work/b.pdf");
  const list = new PdfListCubit();
  await list.fetchPdf();
  list.searchPdf("work");
  add("WORK/c.pdf");
  await eventually(() => expect(names(list)).toEqual(["Work/b.pdf", "WORK/c.pdf"]));
  // Some systems keep an accent beside its letter.
  add("Cafe\u0301.pdf");
  // Neither case nor accent may matter: both spellings have to find the name written with a
  // separate accent.
  for (const text of ["CAFÉ", "cafe"]) {
    list.searchPdf(text);
    await eventually(() => expect(names(list)).toEqual(["Cafe\u0301.pdf"]));
  }
  list.searchPdf("none");
  expect(names(list)).toEqual([]);
  // While somebody is typing, an empty result is shown as such. Once the search is done, finding
  // nothing brings back the whole list, yet the text still holds: none.pdf, added later, is then
  // the only one left.
  list.searchPdf("none", { isDone: true });
  expect(names(list)).toEqual(["a.pdf", "Work/b.pdf", "WORK/c.pdf", "Cafe\u0301.pdf"]);
  add("none.pdf");
  await eventually(() => expect(names(list)).toEqual(["none.pdf"]));
  list.close();
});
