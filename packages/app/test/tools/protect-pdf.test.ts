/*
 * Locks and unlocks a file in a test library by calling the functions behind the tool directly,
 * without any screens. The sample file goes through both steps, and after each one it is read back
 * from disk and compared with the original by its rendered page. Once unlocked, it is also
 * searched for texts that no page shows. A last test makes both functions fail and expects
 * unchanged bytes.
 */
import { readFileSync } from "node:fs";
import { expect, test } from "vitest";
import { buildFile, stream } from "../../../../tools/testing/build-file.ts";
import { runQpdf } from "../../../../tools/testing/qpdf.ts";
import { difference, RenderedFile } from "../../../../tools/testing/renderer.ts";
import { removePasswordPdf, setPasswordPdf } from "../../src/tools/protect-pdf/protect-pdf.ts";
import { inStorage, useLibrary } from "../documents/library.ts";

const library = useLibrary();
const path = inStorage("a.pdf");
const read = () => readFileSync(library.real("a.pdf"));

/**
 * The outline, the attachment and the title lie outside the page's content, so a comparison of
 * pictures alone would not notice their loss. References follow the order of the list: 7 0 R is
 * the seventh entry.
 */
const original = buildFile(
  [
    "<</Type/Catalog/Pages 2 0 R/Outlines 5 0 R/Names<</EmbeddedFiles<</Names[(a)7 0 R]>>>>>>",
    "<</Type/Pages/Kids[3 0 R]/Count 1/MediaBox[0 0 200 100]>>",
    "<</Type/Page/Parent 2 0 R/Contents 4 0 R>>",
    stream("", "0 0 50 50 re f"),
    "<</Type/Outlines/First 6 0 R/Last 6 0 R/Count 1>>",
    "<</Title(A chapter)/Parent 5 0 R/Dest[3 0 R/Fit]>>",
    "<</Type/Filespec/F(a)/EF<</F 8 0 R>>>>",
    stream("/Type/EmbeddedFile", "An attachment"),
    "<</Title(A title)>>",
  ],
  "/Info 9 0 R",
);

const render = (file: Uint8Array, password?: string) => new RenderedFile(file, password).render(0);

/** The texts of the file as an independent program reads them. */
function readTexts(file: Uint8Array): string[] {
  // In this form qpdf writes streams uncompressed, so that their text can be found by a plain
  // search of the bytes.
  const plain = runQpdf(file, ["--qdf"]);
  const texts = ["A title", "A chapter", "An attachment"];
  return texts.filter((text) => Buffer.from(plain).includes(text));
}
const texts = readTexts(original);

// The outer spaces of the last password count as part of it, and two of the passwords go beyond
// ASCII.
test.each(["secret", "pässwörd", " 5 € "])(
  "a file locked with %j keeps all that is in it, and nothing of the lock",
  async (password) => {
    library.write("a.pdf", original);
    const { size } = await setPasswordPdf({ path, password });
    const locked = read();
    expect(size).toBe(locked.length);
    expect(() => new RenderedFile(locked)).toThrow("code 4");
    expect(difference(render(locked, password), render(original))).toBe(0);

    await removePasswordPdf({ path, password });
    const unlocked = read();
    expect(unlocked.includes("/Encrypt")).toBe(false);
    expect(difference(render(unlocked), render(original))).toBe(0);
    expect(readTexts(unlocked)).toEqual(texts);
  },
);

test("a file that can't be locked or unlocked stays as it is", async () => {
  library.write("a.pdf", original);
  await setPasswordPdf({ path, password: "first" });
  const locked = read();
  // Fails because the file is locked already; the next call fails because its password is wrong.
  await expect(setPasswordPdf({ path, password: "second" })).rejects.toThrow();
  await expect(removePasswordPdf({ path, password: "second" })).rejects.toThrow();
  expect(read().equals(locked)).toBe(true);
});
