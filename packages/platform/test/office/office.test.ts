/*
 * Converts real documents with the real LibreOffice and reads the resulting PDFs back through the
 * page's own calls. One phone serves the whole test, so LibreOffice is fetched once and kept PDFs
 * can be followed from one step to the next. The steps go from letters and failures to workbooks,
 * whose page width and text show whether columns were made wide enough without growing too far.
 */
import { rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { type FileError, files, type OfficeError, office } from "@paperlon/platform";
import { afterAll, beforeAll, expect, it } from "vitest";
import { makeWorkbook } from "../../../../tools/testing/office/make-workbook.ts";
import { openPage, type Phone, startPhone } from "../../../../tools/testing/phone.ts";
import { RenderedFile } from "../../../../tools/testing/renderer.ts";

const root = "/storage/emulated/0";
let phone: Phone;

beforeAll(async () => {
  phone = await startPhone();
  openPage(phone);
});
afterAll(() => phone.end());

const put = (name: string, content: string | Uint8Array) =>
  writeFileSync(join(phone.storage, name), content);

/** Opens a document: what is in its PDF, and where that is kept. */
async function open(name: string, onFetch = (_share?: number) => {}) {
  const path = await office.toPdf(`${root}/${name}`, { onFetch });
  const bytes = await files.read(path);
  const pdf = new RenderedFile(bytes);
  const [width] = pdf.pageSize(0);
  const pages = Array.from({ length: pdf.pageCount }, (_, index) => pdf.text(index));
  pdf.close();
  // An embedded part of a font has a tag and a plus before its name, so /BaseFont/ABCDEF+SomeThai
  // gives "SomeThai". Without such fonts the result is null.
  const fonts = `${Buffer.from(bytes)}`.match(/(?<=\/BaseFont\/\w+\+)[\w-]+/g);
  return { path, width, text: pages.join("\n"), fonts };
}

// Fetches LibreOffice, which every machine has to do once.
it("shows documents as they are now", { timeout: 300_000 }, async () => {
  const shares: number[] = [];
  // RTF writes a character as its decimal code, with a question mark for readers that don't know
  // it: 3652 is the Thai one.
  put("letter.doc", "{\\rtf1 Dear \\u3652? \\u2453? \\u20013? reader}");
  const letter = await open("letter.doc", (share) => {
    // A call without a share tells no progress, and would spoil the comparison of the order below.
    if (share !== undefined) shares.push(share);
  });
  expect(letter.text).toContain("Dear ไ ক 中 reader");
  const scripts = ["Thai", "Bengali", "Hans"].map((name) => expect.stringContaining(name));
  expect(letter.fonts).toEqual(expect.arrayContaining(scripts));
  // Sorting must change nothing, so the share may stand still but not go back.
  expect(shares).toEqual(shares.toSorted((a, b) => a - b));
  expect(shares.at(-1)).toBeGreaterThan(0);
  expect(shares.at(-1)).toBeLessThanOrEqual(1);

  const codeOf = (name: string) =>
    open(name).then(
      () => "",
      ({ code }: OfficeError | FileError) => code,
    );
  // The name EncryptedPackage in UTF-16 has to be enough for "password". The same first four bytes
  // without it are merely damaged.
  put("locked.docx", `PK\u0003\u0004${Buffer.from("EncryptedPackage", "utf16le")}`);
  put("damaged.xlsx", "PK\u0003\u0004");
  expect(await Promise.all(["locked.docx", "damaged.xlsx", "gone.doc"].map(codeOf))).toEqual([
    "password",
    "unreadable",
    "missing",
  ]);

  put("prices.xls", "<table><tr><td>Tea<td>2</table>");
  // An HTML table under the name of a workbook is shown too, on a page within half a unit of 300.
  expect(await open("prices.xls")).toMatchObject({
    width: expect.closeTo(300, 0),
    text: expect.stringMatching(/^Tea/),
  });

  put("letter.doc", "{\\rtf1 Dear reader, once more}");
  const newLetter = await open("letter.doc");
  expect(newLetter.text).toContain("once more");
  // The old PDF goes some time after the new one is there, so the test asks until it is gone.
  await expect.poll(() => files.stat(letter.path)).toBeUndefined();
  rmSync(join(phone.storage, "letter.doc"));
  // No document is opened here, so preparing has to clear away the PDF of the deleted one.
  await office.prepare();
  await expect.poll(() => files.stat(newLetter.path)).toBeUndefined();

  // The text stands in the cell itself, so the workbook needs no table of shared strings.
  const toCell = (text: string) => `<c t="inlineStr"><is><t>${text}</t></is></c>`;
  // More low rows than LibreOffice paints on a page.
  const rows = Array.from({ length: 1200 }, (_, index) => `row ${index + 1}`);
  const remark = "A remark that runs far past the last column";
  put(
    "list.xlsx",
    makeWorkbook(`
      <row><c><v>5</v></c><c><f>A1*8</f><v>0</v></c></row>
      <row><c s="1"><v>46000</v></c><c><f>QUOTIENT(15,2)</f><v>7</v></c></row>
      ${rows.map((text) => `<row ht="9" customHeight="1">${toCell(text)}</row>`).join("")}
      <row hidden="1">${toCell("hidden")}</row>
      <row>${toCell("")}${toCell(remark)}</row>
      <row ht="9" customHeight="1">${toCell("A longer one is wrapped. ".repeat(20))}</row>`),
  );
  const list = await open("list.xlsx");
  const lines = list.text.split(/\s*\n\s*/);
  // The file holds 0 for A1*8, so 40 shows that formulas are worked out anew. Day 46000 is 9
  // December 2025.
  expect(lines.slice(0, 2)).toEqual(["5 40", "12/9/2025 0:00 7"]);
  // Filtering for what is missing lets a failure name the lost rows.
  expect([...rows, remark].filter((text) => !lines.includes(text))).toEqual([]);
  expect(list.text.match(/wrapped\./g)).toHaveLength(20);
  expect(list.text).not.toContain("hidden");
  expect(list.width).toBeLessThan(400);

  // A title has free cells after it, and each task a filled one somewhere.
  const title = "What is left to do in the garden before winter comes";
  const tasks = ["Repair the fence behind the shed", "Take the old boards to the dump"];
  // Together the two parts fill A to G, apart from F. The first task is followed by "Ann" in B,
  // while the second, in E, has just the empty F before "May".
  const first = `${toCell(tasks[0])}${toCell("Ann")}${toCell("This is wrapped. ".repeat(20))}`;
  const second = `${toCell("Ben")}${toCell(tasks[1])}<c/>${toCell("May")}`;
  put("tasks.xlsx", makeWorkbook(`<row>${toCell(title)}</row><row>${first}${second}</row>`));
  const { text, width } = await open("tasks.xlsx");
  expect([title, ...tasks].filter((line) => !text.includes(line))).toEqual([]);
  expect(text.match(/wrapped\./g)).toHaveLength(20);
  expect(width).toBeLessThan(800);

  // Below a title that has room, texts of other columns in more places than are searched at once.
  const items = Array.from({ length: 2100 }, (_, index) => {
    // Even rows have "Tea" in B and odd ones in C, so neighbouring rows never share a column and
    // the places don't join into one range.
    const free = "<c/>".repeat(1 + (index % 2));
    return `<row>${free}${toCell("Tea")}<c><v>2</v></c></row>`;
  });
  // Five empty cells lie between the title and "May" in G.
  const heading = `<row>${toCell(title)}${"<c/>".repeat(5)}${toCell("May")}</row>`;
  put("shopping.xlsx", makeWorkbook(`${heading}${items.join("")}`));
  expect((await open("shopping.xlsx")).width).toBeLessThan(400);

  // Forms have merged cells on narrow columns, with room for their texts.
  const merged = ["A1:C1", "D1:F1", "G1:I1", "J1:L1", "M1:O1", "P1:R1", "S1:U1", "V1:X1"];
  // The first two characters of a range are its first cell, so "D1:F1" puts its label into D1.
  // This works while columns have one letter.
  const labels = merged.map((range) => toCell("Tel.").replace("<c", `<c r="${range.slice(0, 2)}"`));
  // The text first closes the sheetData around it and opens another at the end, so that cols and
  // mergeCells can stand outside of it.
  put(
    "form.xlsx",
    makeWorkbook(`</sheetData><cols><col min="1" max="24" width="2" customWidth="1"/></cols>
      <sheetData><row>${labels.join("")}</row></sheetData>
      <mergeCells>${merged.map((range) => `<mergeCell ref="${range}"/>`).join("")}</mergeCells>
      <sheetData>`),
  );
  // The labels fit into their merged cells, so the narrow columns must not be widened and the page
  // stays as wide as that of the small table.
  expect((await open("form.xlsx")).width).toBeCloseTo(300, 0);
});
