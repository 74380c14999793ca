import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { PdfDocument } from "@paperlon/engine";
import { afterAll, beforeAll, expect, test } from "vitest";
import { makeSamples } from "../samples/index.ts";
import { findFaults } from "../testing/qpdf.ts";
import { RenderedFile } from "../testing/renderer.ts";

const today = new Date(2026, 2, 1, 8);
let parent: string;
let folder: string;

beforeAll(() => {
  parent = mkdtempSync(join(tmpdir(), "paperlon-samples-"));
  folder = join(parent, "storage");
  // What an interrupted run left.
  mkdirSync(`${folder}.new/Documents`, { recursive: true });
  writeFileSync(`${folder}.new/Documents/Half.pdf`, "%PDF-1.7");
  makeSamples(folder, today);
});

afterAll(() => rmSync(parent, { recursive: true }));

test("the samples are sound documents, and nothing else is left", () => {
  const names = readdirSync(folder, { recursive: true, encoding: "utf8" });
  const files = names.filter((name) => name.endsWith(".pdf"));
  const pageCounts = files.map((name) => {
    const path = join(folder, name);
    expect(statSync(path).mtime < today).toBe(true);
    const file = readFileSync(path);
    expect(findFaults(file)).toBe("");
    const rendered = new RenderedFile(file);
    const { count } = new PdfDocument({ inputBytes: file }).pages;
    expect(rendered.pageCount).toBe(count);
    for (let page = 0; page < count; page++) expect(rendered.text(page)).not.toBe("");
    return [name, count];
  });
  expect(Object.fromEntries(pageCounts)).toEqual({
    "Documents/Payslip February 2026.pdf": 1,
    "Documents/Plum cake.pdf": 1,
    "Documents/Tenancy agreement.pdf": 3,
    "Download/Concert ticket.pdf": 1,
    "Download/Photos from the lake.pdf": 1,
  });
  expect(existsSync(`${folder}.new`)).toBe(false);
});
