/*
 * Merges real files and judges the outcome by its painted pages, its name and what else is in the
 * folder. The tests write their sources into the library, and `source` names them by their path in
 * the storage, with a password where one is needed.
 */
import { readdirSync, readFileSync, rmSync } from "node:fs";
import { downloadPath } from "@paperlon/platform";
import { expect, test } from "vitest";
import { RenderedFile } from "../../../../tools/testing/renderer.ts";
import { mergePdf } from "../../src/tools/merge-pdf/merge-pdf.ts";
import { inStorage, useLibrary } from "../documents/library.ts";
import { expectPages, locked, marked, wide } from "./pages.ts";

const library = useLibrary();

const source = (path: string, password?: string) => ({
  file: { path: inStorage(path), size: 0, modified: 0 },
  password,
});
const read = (path: string) => readFileSync(library.real(path));
const downloads = () => readdirSync(library.real("Download")).toSorted();

test("the new file has all pages in the chosen order, each looking like its source", async () => {
  const originals = { "marked.pdf": marked, "wide.pdf": wide, "locked.pdf": locked };
  for (const [path, data] of Object.entries(originals)) library.write(path, data);
  // The order differs from the one in which the files were written, so it can come only from the
  // choice.
  const chosen = [source("locked.pdf", "secret"), source("marked.pdf"), source("wide.pdf")];

  const { path } = await mergePdf({ sources: chosen, fileName: "All" });
  expect(path).toBe(`${downloadPath}/All.pdf`);
  const merged = read("Download/All.pdf");
  const markedPages = new RenderedFile(marked);
  expectPages(merged, [
    [new RenderedFile(locked, "secret"), 0],
    [markedPages, 0],
    [markedPages, 1],
    [markedPages, 2],
    [new RenderedFile(wide), 0],
  ]);
  // The sources must be the same to the byte after the merge.
  for (const [name, data] of Object.entries(originals)) expect(read(name).equals(data)).toBe(true);
});

test("the new file takes no name that another has", async () => {
  for (const path of ["a.pdf", "b.pdf"]) library.write(`Download/${path}`, wide);
  // Both a.pdf and a (1).pdf are taken, so the first free number is 2. This one isn't a PDF, which
  // shows that the name alone counts.
  library.write("Download/a (1).pdf", "another document");
  const chosen = [source("Download/a.pdf"), source("Download/b.pdf")];

  const { path } = await mergePdf({ sources: chosen, fileName: "a" });
  expect(path).toBe(`${downloadPath}/a (2).pdf`);
  expect(downloads()).toEqual(["a (1).pdf", "a (2).pdf", "a.pdf", "b.pdf"]);
  expect(read("Download/a.pdf").equals(wide)).toBe(true);
  expect(read("Download/a (1).pdf").toString()).toBe("another document");
  expect(new RenderedFile(read("Download/a (2).pdf")).pageCount).toBe(2);
});

test("a merge that fails leaves everything as it was", async () => {
  library.write("Download/All.pdf", "earlier");
  for (const path of ["a.pdf", "gone.pdf"]) library.write(path, wide);
  library.write("locked.pdf", locked);
  library.write("damaged.pdf", "no PDF");
  rmSync(library.real("gone.pdf"));

  // One source is missing, one gets a wrong password and one is no PDF. A good file goes before
  // each, so that a merge with a usable part is seen to fail too.
  const others = [source("gone.pdf"), source("locked.pdf", "other"), source("damaged.pdf")];
  for (const other of others) {
    await expect(
      mergePdf({ sources: [source("a.pdf"), other], fileName: "All" }),
    ).rejects.toThrow();
  }
  // Neither a numbered copy nor a half-written file may be left.
  expect(downloads()).toEqual(["All.pdf"]);
  expect(read("Download/All.pdf").toString()).toBe("earlier");
});
