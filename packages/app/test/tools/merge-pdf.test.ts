import { readdirSync, readFileSync, rmSync } from "node:fs";
import { downloadPath } from "@paperlon/platform";
import { expect, test } from "vitest";
import { buildFile, stream } from "../../../../tools/testing/build-file.ts";
import { findFaults, runQpdf } from "../../../../tools/testing/qpdf.ts";
import { difference, RenderedFile } from "../../../../tools/testing/renderer.ts";
import { mergePdf } from "../../src/tools/merge-pdf/merge-pdf.ts";
import { inStorage, useLibrary } from "../documents/library.ts";

const library = useLibrary();

/** A file with a page for each of the given entries. */
function makeFile(text: string, pages: readonly string[]): Uint8Array {
  const kids = pages.map((_, index) => `${5 + index} 0 R`).join(" ");
  return buildFile([
    "<</Type/Catalog/Pages 2 0 R>>",
    `<</Type/Pages/Count ${pages.length}/Kids[${kids}]/MediaBox[0 0 200 300]` +
      "/Resources<</Font<</F1 3 0 R>>>>>>",
    "<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>",
    stream("", `1 0 0 rg 0 0 60 40 re f 0 g BT /F1 24 Tf 70 120 Td (${text}) Tj ET`),
    ...pages.map((entries) => `<</Type/Page/Parent 2 0 R/Contents 4 0 R${entries}>>`),
  ]);
}

const highlight =
  "/Annots[<</Type/Annot/Subtype/Highlight/Rect[60 100 160 150]/C[1 1 0]" +
  "/QuadPoints[60 150 160 150 60 100 160 100]>>]";
const marked = makeFile("Marked", [highlight, "/Rotate 90", "/CropBox[30 20 170 250]"]);
const wide = makeFile("Wide", ["/MediaBox[0 0 300 200]"]);
const locked = runQpdf(makeFile("Locked", [""]), ["--encrypt", "secret", "own", "256", "--"]);

const source = (path: string, password?: string) => ({
  file: { path: inStorage(path), size: 0, modified: 0 },
  password,
});
const read = (path: string) => readFileSync(library.real(path));
const downloads = () => readdirSync(library.real("Download")).toSorted();

test("the new file has all pages in the chosen order, each looking like its source", async () => {
  const originals = { "marked.pdf": marked, "wide.pdf": wide, "locked.pdf": locked };
  for (const [path, data] of Object.entries(originals)) library.write(path, data);
  const chosen = [source("locked.pdf", "secret"), source("marked.pdf"), source("wide.pdf")];

  const { path } = await mergePdf({ sources: chosen, fileName: "All" });
  expect(path).toBe(`${downloadPath}/All.pdf`);
  const merged = read("Download/All.pdf");
  expect(findFaults(merged)).toBe("");
  const actual = new RenderedFile(merged);
  const expected = [
    [new RenderedFile(locked, "secret"), 0],
    [new RenderedFile(marked), 0],
    [new RenderedFile(marked), 1],
    [new RenderedFile(marked), 2],
    [new RenderedFile(wide), 0],
  ] as const;
  expect(actual.pageCount).toBe(expected.length);
  for (const [index, [file, page]] of expected.entries()) {
    expect(actual.pageSize(index)).toEqual(file.pageSize(page));
    expect(difference(file.render(page, 1, true), actual.render(index))).toBe(0);
  }
  for (const [name, data] of Object.entries(originals)) expect(read(name).equals(data)).toBe(true);
});

test("the new file takes no name that another has", async () => {
  for (const path of ["a.pdf", "b.pdf"]) library.write(`Download/${path}`, wide);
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

  const others = [source("gone.pdf"), source("locked.pdf", "other"), source("damaged.pdf")];
  for (const other of others) {
    await expect(
      mergePdf({ sources: [source("a.pdf"), other], fileName: "All" }),
    ).rejects.toThrow();
  }
  expect(downloads()).toEqual(["All.pdf"]);
  expect(read("Download/All.pdf").toString()).toBe("earlier");
});
