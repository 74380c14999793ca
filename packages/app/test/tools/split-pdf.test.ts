/*
 * Splits pages out of a file given as a blob and checks the new file that appears in the library's
 * download folder. The first test covers a locked source, the order of the pages and a name that
 * is taken; the second covers a filled-in form field whose letters need another font.
 */
import { readFileSync } from "node:fs";
import { expect, test, vi } from "vitest";
import { buildForm, widget } from "../../../../tools/testing/build-form.ts";
import { mergeWithQpdf, runQpdf } from "../../../../tools/testing/qpdf.ts";
import { RenderedFile } from "../../../../tools/testing/renderer.ts";
import { findFont } from "../../../platform/src/fonts/host.ts";
import { splitPdf } from "../../src/tools/split-pdf/split-pdf.ts";
import { useLibrary } from "../documents/library.ts";
import { expectPages, marked, wide } from "./pages.ts";

const library = useLibrary();

test("pages of a locked file become a new one in the given order, those of one size together", async () => {
  // Upright, on its side, cut, and one that is as wide as the second is.
  const source = mergeWithQpdf([marked, wide]) as Uint8Array<ArrayBuffer>;
  const locked = runQpdf(source, ["--encrypt", "secret", "own", "256", "--"]) as typeof source;
  // Takes the name, so that the result has to become "Some (1).pdf".
  library.write("Download/Some.pdf", "earlier");

  const { path } = await splitPdf({
    file: new Blob([locked]),
    password: "secret",
    pageCount: 4,
    pageIndexes: [3, 0, 2, 1],
    fileName: "Some",
  });
  expect(path).toMatch(/Download\/Some \(1\)\.pdf$/);
  const pages = new RenderedFile(source);
  // Page 3 comes first and measures 300 by 200. Page 1, 200 by 300 but turned by 90 degrees, looks
  // just as large and moves up behind it; 0 and 2 keep their order.
  expectPages(readFileSync(library.real("Download/Some (1).pdf")), [
    [pages, 3],
    [pages, 1],
    [pages, 0],
    [pages, 2],
  ]);
});

test("a page keeps what was filled in, also in letters that the form's own fonts lack", async () => {
  const source = buildForm({ objects: [widget("/FT/Tx/T(a)/F 4/V<FEFF041C04380440>")] });
  vi.stubGlobal(
    "XMLHttpRequest",
    class {
      readonly status = 200;
      /**
       * The copy gets a buffer that holds the font and nothing else, whereas a Buffer's own may be
       * a larger, shared one.
       */
      readonly response = new Uint8Array(readFileSync(findFont("common"))).buffer;
      open(): void {}
      send(): void {}
    },
  );
  const file = new Blob([source as Uint8Array<ArrayBuffer>]);
  await splitPdf({ file, pageCount: 1, pageIndexes: [0], fileName: "Form" });
  const made = new RenderedFile(readFileSync(library.real("Download/Form.pdf")));
  expect(made.text(0)).toBe("\u041c\u0438\u0440");
});
