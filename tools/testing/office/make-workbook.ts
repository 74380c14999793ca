/*
 * Builds a one-sheet spreadsheet in memory from ready-made row markup. The XML parts are written
 * as texts, tied together by relationship parts, and packed into a ZIP archive without
 * compression. Nothing is kept between calls.
 */
import { crc32 } from "node:zlib";

const formats = "http://schemas.openxmlformats.org";
const main = `xmlns="${formats}/spreadsheetml/2006/main"`;
const relations = `${formats}/officeDocument/2006/relationships`;
const contentType = "application/vnd.openxmlformats-officedocument.spreadsheetml";

/** An Excel file with these rows, which asks to be calculated. Style 1 is for dates with a time. */
export function makeWorkbook(rows: string): Buffer {
  // The rows go in unescaped, so they must already be valid sheet XML.
  return zip({
    "[Content_Types].xml": `<Types xmlns="${formats}/package/2006/content-types">
      <Override PartName="/xl/workbook.xml" ContentType="${contentType}.sheet.main+xml"/>
      <Override PartName="/xl/sheet.xml" ContentType="${contentType}.worksheet+xml"/>
      <Override PartName="/xl/styles.xml" ContentType="${contentType}.styles+xml"/></Types>`,
    "_rels/.rels": link({ officeDocument: "xl/workbook.xml" }),
    "xl/_rels/workbook.xml.rels": link({ worksheet: "sheet.xml", styles: "styles.xml" }),
    "xl/workbook.xml": `<workbook ${main} xmlns:r="${relations}">
      <sheets><sheet name="List" sheetId="1" r:id="worksheet"/></sheets>
      <calcPr fullCalcOnLoad="1"/></workbook>`,
    "xl/sheet.xml": `<worksheet ${main}><sheetData>${rows}</sheetData></worksheet>`,
    "xl/styles.xml": `<styleSheet ${main}><cellXfs><xf/><xf numFmtId="22"/></cellXfs></styleSheet>`,
  });
}

/**
 * Each key is both the Id and the end of the Type, which is how `r:id="worksheet"` finds its
 * sheet. Targets are relative to the folder of the part they belong to.
 */
function link(parts: Record<string, string>): string {
  const links = Object.entries(parts).map(
    ([type, part]) => `<Relationship Id="${type}" Type="${relations}/${type}" Target="${part}"/>`,
  );
  return `<Relationships xmlns="${formats}/package/2006/relationships">${links.join("")}</Relationships>`;
}

/** Packs texts as they are. */
function zip(parts: Record<string, string>): Buffer {
  const files: Buffer[] = [];
  const list: Buffer[] = [];
  let position = 0;
  for (const [name, text] of Object.entries(parts)) {
    const data = Buffer.from(text);
    // These 26 bytes follow the signature in both the local header and the directory entry. Fields
    // left at zero mean stored data and no flags.
    const header = Buffer.alloc(26);
    header.writeUInt16LE(20);
    header.writeUInt32LE(crc32(data), 10);
    header.writeUInt32LE(data.length, 14);
    header.writeUInt32LE(data.length, 18);
    // Counts characters, not bytes, so names must be ASCII.
    header.writeUInt16LE(name.length, 22);
    const place = Buffer.alloc(14);
    // Where the local header begins: 0 for the first file; if that has a 19-letter name and 100
    // bytes, 4 + 26 + 19 + 100 = 149 for the second.
    place.writeUInt32LE(position, 10);
    const file = Buffer.concat([Buffer.from("PK\x03\x04"), header, Buffer.from(name), data]);
    list.push(Buffer.from("PK\x01\x02\x14\x00"), header, place, Buffer.from(name));
    files.push(file);
    position += file.length;
  }
  const end = Buffer.alloc(18);
  const count = Object.keys(parts).length;
  end.writeUInt16LE(count, 4);
  end.writeUInt16LE(count, 6);
  // The directory's size in bytes; `list` has four buffers for each file.
  end.writeUInt32LE(Buffer.concat(list).length, 8);
  // By now the sum of all files, which is where the directory begins.
  end.writeUInt32LE(position, 12);
  return Buffer.concat([...files, ...list, Buffer.from("PK\x05\x06"), end]);
}
