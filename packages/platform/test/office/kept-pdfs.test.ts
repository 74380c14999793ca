/*
 * Two documents of equal size and time go through a KeptPdfs on real folders, are deleted one
 * after the other, and a sweep follows each deletion.
 */
import { existsSync, mkdirSync, mkdtempSync, rmSync, statSync, utimesSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, it } from "vitest";
import { writeInto } from "../../../../tools/testing/files.ts";
import { PhoneFolders } from "../../src/files/phone-folders.ts";
import { describe } from "../../src/files/walk.ts";
import { KeptPdfs } from "../../src/office/kept-pdfs.ts";

it("keeps the PDF of a document when a copy of the same time is deleted, and none of earlier versions", async () => {
  const folder = mkdtempSync(join(tmpdir(), "paperlon-kept-"));
  const [storage, settings] = ["storage", "settings"].map((name) => join(folder, name));
  mkdirSync(settings);
  mkdirSync(storage);
  const kept = new KeptPdfs(await PhoneFolders.open(storage, settings, settings));
  const [letter, copy] = ["letter.docx", "Backup/letter.docx"].map((name) => {
    const place = writeInto(storage, name, "Dear reader");
    // Same text and same times, so size and time can't tell the two apart and the path has to.
    utimesSync(place, 1, 1);
    return { place, info: describe(`/storage/emulated/0/${name}`, statSync(place)) };
  });
  for (const { info } of [letter, copy]) await kept.keep(info, Buffer.from("pdf"));
  const { path, size, modified } = letter.info;
  // The path starts with a slash, so size and time name a folder with the path below it. The sweep
  // has to remove this file although its document still exists.
  const earlier = writeInto(settings, `cache/office/${size}-${modified}${path}`);
  rmSync(copy.place);
  await kept.sweep();
  expect(existsSync(earlier)).toBe(false);
  expect(await kept.has(letter.info)).toBe(true);
  // With the copy gone too, nothing needs the PDF any longer.
  rmSync(letter.place);
  await kept.sweep();
  expect(await kept.has(letter.info)).toBe(false);
  rmSync(folder, { recursive: true });
});
