/*
 * Builds small PDF files as text, opens them and checks which objects a CrossTable finds and in
 * which version. A FileText notes the offset of each object as it is appended, and table() or a
 * stream made with rows() turns those offsets into a section. Tests then spoil an offset, a row or
 * a length to force the search of the file that makes up for damaged sections. Order matters,
 * since a later object() or table() overwrites the noted offset of the same number. Where rows()
 * writes an offset into a single byte, the file must stay short enough for it to be below 256.
 */
import { deflateSync } from "node:zlib";
import { describe, expect, test } from "vitest";
import { latin1Text } from "../../src/bytes.ts";
import { PdfNull } from "../../src/primitives/index.ts";
import { FileText, openFile, plain, rows, twoObjects } from "./loaded-file.ts";

describe("a table", () => {
  test("leads to objects, each read once", () => {
    const file = twoObjects().table("/Root 1 0 R/Size 3", [1, 2]).open();
    expect(plain(file.trailer)).toEqual({ Root: "1 0 R", Size: 3 });
    expect([...file.objectNumbers()]).toEqual([1, 2]);
    expect([file.size, file.isCrossReferenceStream, file.headerOffset]).toEqual([3, false, 0]);
    expect(plain(file.getObject(2))).toBe("(two)");
    expect(file.getObject(2)).toBe(file.getObject(2));
    expect(file.getObject(7)).toBeUndefined();
  });

  test("of an update wins over the older ones", () => {
    const text = twoObjects().table("/Size 3", [1, 2]);
    // The template reads offsets[0] before table() replaces it, so /Prev names the older table.
    // Object 2's noted offset is already that of the new copy, while object 1 can be reached only
    // through /Prev.
    const update = text.object(2, "(new)").table(`/Size 3/Prev ${text.offsets[0]}`, [2]);
    expect(plain(update.open().getObject(2))).toBe("(new)");
    expect(plain(update.open().getObject(1))).toEqual({ Pages: "2 0 R" });
  });

  test.each([
    ["with fewer rows than it says", "2 2"],
    ["with rows for objects that can't be", "99999999 1"],
  ])("%s leaves the rest to a search of the file", (_, subsection) => {
    // The second table leaves out the new object 3. An intact table would therefore lead to the
    // old one through /Prev; getting "(new)" for 3 shows that the damaged section made the file be
    // searched.
    const text = twoObjects().object(3, "(old)").table("", [1, 2, 3]);
    text.object(2, "(new)").object(3, "(new)").table(`/Prev ${text.offsets[0]}`, [2]);
    // The lookahead wants one row, then a trailer that begins with /Prev, so it is the newer
    // table's subsection that changes and not the same line in the older one.
    const file = openFile(text.text.replace(/2 1(?=\n.*\ntrailer\n<<.Prev)/, subsection));
    expect([2, 3].map((number) => plain(file.getObject(number)))).toEqual(["(new)", "(new)"]);
    expect(plain(file.getObject(1))).toEqual({ Pages: "2 0 R" });
  });

  test("that counts from the wrong number is put right", () => {
    const text = twoObjects();
    const [, one, two] = text.offsets.map((offset) => String(offset).padStart(10, "0"));
    const start = text.text.length;
    // The subsection starts at 1 although its first row is the free entry that belongs to object
    // 0. Taken literally, object 1 would be free, object 2 would be at byte 9, where object 1
    // begins, and object 3 at byte 41, where object 2 begins.
    const table = `xref\n1 3\n0000000000 65535 f \n${one} 00000 n \n${two} 00000 n \ntrailer<<>>\n`;
    const file = openFile(`${text.text}${table}startxref ${start}`);
    expect([...file.objectNumbers()]).toEqual([1, 2]);
  });

  test("in a hybrid file is completed by the stream it names", () => {
    const text = twoObjects();
    // The three rows are for objects 0 to 2. The row 1, 1, 0 puts object 1 at byte 1, inside the
    // header, whereas the table has its right place; object 2 is listed by the stream alone.
    text.stream(4, "/Type/XRef/Size 3/W[1 1 1]", rows(0, 0, 0, 1, 1, 0, 1, text.offsets[2], 0));
    const file = text.table(`/Size 5/XRefStm ${text.offsets[4]}`, [1]).open();
    expect(plain(file.getObject(2))).toBe("(two)");
    expect(plain(file.getObject(1))).toEqual({ Pages: "2 0 R" });
  });
});

describe("cross-reference streams", () => {
  const packed = () => {
    const text = new FileText().object(1, "(one)");
    // The first ten bytes are the pairs "7 0 8 3" and padding. Offsets count from there: object 7
    // is 42 at 0, and object 8 is the dictionary at 3.
    text.stream(3, "/Type/ObjStm/N 2/First 10", "7 0 8 3   42 <</A(x)>>");
    text.offsets[9] = text.text.length;
    return text;
  };

  test("lead to objects of their own and to packed ones", () => {
    const text = packed();
    // One row for each number in /Index[1 1 3 1 7 2]: objects 1 and 3 are of type 1, with an
    // offset and a generation, while 7 and 8 are of type 2, with the number of their object
    // stream, 3, and their place in it.
    const data = rows(1, text.offsets[1], 0, 1, text.offsets[3], 0, 2, 3, 0, 2, 3, 1);
    const coded = latin1Text(deflateSync(Buffer.from(data, "latin1")));
    const entries = "/Type/XRef/Size 9/W[1 1 1]/Index[1 1 3 1 7 2]/Filter/FlateDecode";
    const file = text.stream(9, entries, coded).end(text.offsets[9]).open();
    expect(file.isCrossReferenceStream).toBe(true);
    expect([...file.objectNumbers()]).toEqual([1, 3, 7, 8]);
    expect([1, 7, 8].map((number) => plain(file.getObject(number)))).toEqual([
      "(one)",
      42,
      { A: "(x)" },
    ]);
    expect([1, 7].map((number) => file.isInObjectStream(number))).toEqual([false, true]);
  });

  test("without types have objects of their own only", () => {
    const text = packed();
    // A type field of width 0 stands for type 1. The offset takes two bytes, high byte first, so
    // the row 0, 9, 0 means offset 9 and generation 0. The packed objects 7 and 8 stay unlisted
    // because an intact section calls for no search.
    const entries = "/Type/XRef/Size 2/W[0 2 1]/Index[1 1]";
    const file = text
      .stream(9, entries, rows(0, text.offsets[1], 0))
      .end(text.offsets[9])
      .open();
    expect([...file.objectNumbers()]).toEqual([1]);
  });

  test("that end before their last row leave the rest to a search of the file", () => {
    const text = packed();
    // The index promises four thousand million rows and the data holds one, so reading has to stop
    // where the data ends. The search then adds 3 and 9 from the file itself, and 7 and 8 from
    // object stream 3.
    const entries = "/Type/XRef/Size 9/W[1 1 1]/Index[1 4000000000]";
    const file = text
      .stream(9, entries, rows(1, text.offsets[1], 0))
      .end(text.offsets[9])
      .open();
    expect([...file.objectNumbers()]).toEqual([1, 3, 7, 8, 9]);
  });

  // Rows of width 0 take no bytes, so the data sets no limit to the 900,000,000 that /Size claims.
  // The other two cases have a filter that can't be decoded and no widths at all.
  test.each(["/W[0 0 0]", "/W[1 1 1]/Filter/Unknown", ""])("with %j cannot be read", (entries) => {
    const text = packed();
    text.stream(9, `/Type/XRef/Size 900000000${entries}`, "hXbX").end(text.offsets[9]);
    expect(() => text.open()).toThrow("Invalid cross reference table.");
  });

  test("may list an object stream, or its length, inside itself", () => {
    const text = new FileText();
    text.object(3, "<</Type/ObjStm/N 2/First 8/Length 7 0 R>>stream\n3 0 7 3 1  12\nendstream");
    text.offsets[9] = text.text.length;
    // Both rows are of type 2 and name stream 3 as the container, even the one for stream 3
    // itself. The length of that stream is object 7, which is packed inside it, so following the
    // entries alone would go round in a circle.
    text.stream(9, "/Size 8/W[1 1 1]/Index[3 1 7 1]", rows(2, 3, 0, 2, 3, 1)).end(text.offsets[9]);
    const file = text.open();
    expect(plain(file.getObject(7))).toBe(12);
  });

  test("keep an encrypted file's packed objects closed until its key is known", () => {
    // Flipping the lowest bit twice restores a byte, so one function both encrypts the data and
    // serves as the cipher.
    const flip = (data: Uint8Array) => data.map((byte) => byte ^ 1);
    const text = new FileText();
    const data = latin1Text(flip(Buffer.from("7 0 42", "latin1")));
    text.stream(3, "/Type/ObjStm/N 1/First 4", data);
    text.offsets[9] = text.text.length;
    const entries = "/Size 8/W[1 1 1]/Index[3 1 7 1]/Encrypt<<>>";
    text.stream(9, entries, rows(1, text.offsets[3], 0, 2, 3, 0)).end(text.offsets[9]);
    const file = text.open();
    // Undefined is an answer for the time being: it must not be remembered, as the same call has
    // to give 42 once the cipher is set.
    expect(file.getObject(7)).toBeUndefined();
    file.cipher = {
      encryptsStreams: () => true,
      // Packed objects have no encryption of their own, so the number that arrives here must be
      // that of the containing stream, 3, and not 7.
      encryptData: (objectNumber, _generation, bytes) => (objectNumber === 3 ? flip(bytes) : bytes),
    };
    expect(plain(file.getObject(7))).toBe(42);
  });
});

describe("repair", () => {
  test("fills in what an unreadable older section would have told", () => {
    // /Prev 20 leads into the middle of object 1, so what the table doesn't list comes from a
    // search. There the last copy counts: the second object 2, and for object 4 the packed one,
    // whose stream stands behind "(old)". Text within stream 7 that looks like an object must not
    // count. The size becomes 8, one more than the highest number found, in spite of /Size 3.
    const text = new FileText()
      .object(1, "(old)")
      .object(2, "(old)")
      .object(2, "<</A 1>>", "2 0 obj")
      .object(4, "(old)")
      .stream(5, "/Type/ObjStm/N 2/First 8", "4 0 6 6 (new) (six)")
      .stream(7, "", "\n2 0 obj (inside a stream) endobj\n")
      .object(1, "(new)")
      .table("/Size 3/Prev 20", [1]);
    // Newer than everything, but the intact section does not know it.
    text.object(1, "(stray)").object(0, "(no number)");
    // Moves the end marker behind the two stray objects, which thus belong to the body of the
    // file.
    const file = openFile(text.text.replace("%%EOF\n", "").concat("\n%%EOF"));
    const values = [1, 2, 4, 6].map((objectNumber) => plain(file.getObject(objectNumber)));
    expect(values).toEqual(["(new)", { A: 1 }, "(new)", "(six)"]);
    expect([...file.objectNumbers()]).toEqual([1, 2, 4, 5, 6, 7]);
    expect(file.size).toBe(8);
  });

  test("finds an object that is not where its entry says", () => {
    const text = twoObjects();
    // Object 2's entry now leads to the header "1 0 obj", whose number doesn't match, and that
    // calls for a search.
    text.offsets[2] = text.offsets[1];
    const file = text.object(3, "", "3 0 obj").table("", [1, 2, 3]).open();
    expect(plain(file.getObject(2))).toBe("(two)");
    expect(file.getObject(3)).toBeInstanceOf(PdfNull);
  });

  test("finds the members of an object stream that was looked for during the search", () => {
    const text = new FileText()
      .object(2, "(two)")
      .stream(3, "/Type/ObjStm/N 2/First 8", "7 0 8 2 4 (x)");
    text.object(4, "<</Length 7 0 R>>stream\nabcd\nendstream");
    text.offsets[9] = text.text.length;
    // Objects 2 and 3 are both said to be at byte 1. The search for 2 comes upon object 4, whose
    // length is object 7, packed in stream 3, which itself has yet to be found.
    const entries = "/Size 9/W[1 1 1]/Index[2 2 7 2]";
    const file = text
      .stream(9, entries, rows(1, 1, 0, 1, 1, 0, 2, 3, 0, 2, 3, 1))
      .end(text.offsets[9])
      .open();
    expect([2, 8].map((objectNumber) => plain(file.getObject(objectNumber)))).toEqual([
      "(two)",
      "(x)",
    ]);
  });

  test("finds the length of an older section before that is read", () => {
    const text = new FileText().stream(3, "/Type/ObjStm/N 1/First 4", "7 0 8").object(1, "(one)");
    // Without its length the row would end with its second byte.
    const row = `${rows(1, text.offsets[1])}endobj`;
    text.object(1, "(stray)");
    text.object(4, `<</W[1 1 0 6]/Index[1 1]/Length 7 0 R>>stream\n${row}\nendstream`);
    text.offsets[9] = text.text.length;
    // The older section's length is object 7, packed in stream 3, and the newer section puts that
    // stream at byte 1. The length must be found before the older section is read, or its row is
    // lost and the stray object 1 wins.
    const entries = `/W[1 1 0]/Index[3 1 7 1]/Prev ${text.offsets[4]}`;
    const file = text
      .stream(9, entries, rows(1, 1, 2, 3))
      .end(text.offsets[9])
      .open();
    expect(plain(file.getObject(1))).toBe("(one)");
  });

  test("takes what stands behind a file's end only where its newest section is in doubt", () => {
    const text = twoObjects();
    // Object 2's entry is spoilt in both files, so both are searched. They differ in startxref
    // alone: with 0 in its place, the copy behind the end marker counts too.
    text.offsets[2] = 1;
    const file = `${text.table("/Root 1 0 R", [1, 2]).text}2 0 obj (behind) endobj`;
    const values = [file, file.replace(/\d+(?=\n%%EOF)/, "0")].map((each) =>
      plain(openFile(each).getObject(2)),
    );
    expect(values).toEqual(["(two)", "(behind)"]);
  });

  test("takes nothing that stands before the header", () => {
    const text = new FileText("----------- 2 0 obj (junk) endobj %PDF-1.7\n");
    const origin = text.text.indexOf("%");
    const file = text.object(1, "(one)").object(2, "(two)");
    // table() takes the origin off again, so the entry says 12. From the start of the file that is
    // just where the junk begins; from the header at 34 it is 46, inside object 1. Neither is
    // object 2, and the search must not fall back on the junk.
    file.offsets[2] = origin + 12;
    expect(plain(file.table("", [1, 2], origin).open().getObject(2))).toBe("(two)");
  });

  // The first form makes a single comment of about 1.6 million characters, the second 200,000
  // short ones. Reading on to the end of the comment from each header inside it would take time
  // that grows with the square of the length.
  test.each(["4 0 obj%", "4 0 obj\n%"])("reads comments once, full of headers: %j", (line) => {
    const comment = line.repeat(200_000);
    const text = twoObjects().object(3, comment).table("/Prev 7", [1]);
    expect(plain(text.open().getObject(2))).toBe("(two)");
  });

  test("ends a chain of sections that leads back into itself", () => {
    const text = twoObjects();
    // The length of the text before the call is where this table itself will begin, so /Prev names
    // its own section.
    const file = text.table(`/Prev ${text.text.length}`, [1]).open();
    expect(plain(file.getObject(2))).toBe("(two)");
  });
});
