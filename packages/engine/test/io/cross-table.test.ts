import { deflateSync } from "node:zlib";
import { describe, expect, test } from "vitest";
import { latin1Bytes, latin1Text } from "../../src/bytes.ts";
import type { CrossTable } from "../../src/io/cross-table.ts";
import { PdfNull } from "../../src/primitives/index.ts";
import { FileText, openFile, plain } from "./loaded-file.ts";

const twoObjects = () => new FileText().object(1, "<</Pages 2 0 R>>").object(2, "(two)");

/** Rows of a cross-reference stream with one byte a field. */
const rows = (...fields: number[]) => String.fromCharCode(...fields);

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
    const update = text.object(2, "(new)").table(`/Size 3/Prev ${text.offsets[0]}`, [2]);
    expect(plain(update.open().getObject(2))).toBe("(new)");
    expect(plain(update.open().getObject(1))).toEqual({ Pages: "2 0 R" });
  });

  test.each([
    ["with fewer rows than it says", "2 2"],
    ["with rows for objects that can't be", "99999999 1"],
  ])("%s leaves the rest to a search of the file", (_, subsection) => {
    const text = twoObjects().object(3, "(old)").table("", [1, 2, 3]);
    text.object(2, "(new)").object(3, "(new)").table(`/Prev ${text.offsets[0]}`, [2]);
    const file = openFile(text.text.replace(/2 1(?=\n.*\ntrailer\n<<.Prev)/, subsection));
    expect([2, 3].map((number) => plain(file.getObject(number)))).toEqual(["(new)", "(new)"]);
    expect(plain(file.getObject(1))).toEqual({ Pages: "2 0 R" });
  });

  test("that counts from the wrong number is put right", () => {
    const text = twoObjects();
    const [, one, two] = text.offsets.map((offset) => String(offset).padStart(10, "0"));
    const start = text.text.length;
    const table = `xref\n1 3\n0000000000 65535 f \n${one} 00000 n \n${two} 00000 n \ntrailer<<>>\n`;
    const file = openFile(`${text.text}${table}startxref ${start}`);
    expect([...file.objectNumbers()]).toEqual([1, 2]);
  });

  test("in a hybrid file is completed by the stream it names", () => {
    const text = twoObjects();
    text.stream(4, "/Type/XRef/Size 3/W[1 1 1]", rows(0, 0, 0, 1, 1, 0, 1, text.offsets[2], 0));
    const file = text.table(`/Size 5/XRefStm ${text.offsets[4]}`, [1]).open();
    expect(plain(file.getObject(2))).toBe("(two)");
    expect(plain(file.getObject(1))).toEqual({ Pages: "2 0 R" });
  });
});

describe("the newest section is found", () => {
  test.each([
    ["a few bytes behind the stated offset", (start: number) => start - 3],
    ["when the offset lies beyond the file", () => 99999],
    ["when the offset leads into an object", () => 30],
  ])("%s", (_, state) => {
    const text = twoObjects().table("/Root 1 0 R", [1, 2]);
    const stated = text.text.replace(/startxref\n\d+/, `startxref\n${state(text.offsets[0])}`);
    const file = openFile(stated);
    expect(plain(file.getObject(2))).toBe("(two)");
    expect(file.startCrossReference).toBe(text.offsets[0]);
  });

  test.each([
    ["from the header", 1020],
    ["from the start of the file", 0],
  ])("behind other data, with offsets that count %s", (_, origin) => {
    // The header lies across a multiple of 1,024.
    const text = new FileText(`${"-".repeat(1019)}\n%PDF-1.4\n`).object(1, "(one)");
    text.table("", [1], origin);
    text.object(2, "(two)").table(`/Prev ${text.offsets[0]}`, [2], origin);
    const file = text.open();
    expect([file.headerOffset, file.startCrossReference]).toEqual([origin, text.offsets[0]]);
    expect([1, 2].map((number) => plain(file.getObject(number)))).toEqual(["(one)", "(two)"]);
  });

  test("before the header, from which nothing can count then", () => {
    const text = new FileText("% A header that is none\n").table("", []);
    const file = openFile(`${text.text}%PDF-1.7`);
    expect([file.headerOffset, file.startCrossReference]).toEqual([0, text.offsets[0]]);
  });

  test("in an update that lacks its last lines", () => {
    const value = (end: string, root = "/Root 1 0 R") => {
      const text = twoObjects().table("", [1, 2]);
      text.object(2, "(new)").table(`${root}/Prev ${text.offsets[0]}`, [2]);
      const file = text.text.slice(0, text.text.lastIndexOf(end));
      return plain(openFile(file).getObject(2));
    };
    expect([value("%%EOF"), value("startxref")]).toEqual(["(new)", "(new)"]);
    // In a file made for the web this is the second half of its one table.
    expect(value("startxref", "")).toBe("(two)");
  });

  test("at the beginning of a file made for the web that lacks its end", () => {
    const text = new FileText().object(5, "<</Linearized 1>>").object(1, "(one)");
    const entries = "/Type/XRef/Root 1 0 R/W[1 1 0]/Index[1 1]";
    text.stream(6, entries, rows(1, text.offsets[1])).object(2, "(two)");
    text.stream(7, "/Type/XRef/W[1 1 0]", "");
    const file = openFile(text.text.slice(0, text.text.lastIndexOf("/W")));
    expect(plain(file.trailer)).toMatchObject({ Root: "1 0 R" });
    expect(plain(file.getObject(2))).toBe("(two)");
  });

  test("before an update that was cut short", () => {
    const text = twoObjects().table("", [1, 2]).object(2, "(new)").text;
    expect(plain(openFile(`${text}xref\n2 1\n00000`).getObject(2))).toBe("(two)");
  });
});

describe("a file that has lost its end", () => {
  const keys = "/Root 1 0 R/Encrypt 2 0 R/ID[(a)(a)]";
  const encrypted = (start = "") =>
    new FileText(`%PDF-1.7\n${start}`)
      .object(1, "<</Pages 3 0 R>>")
      .object(2, "<</V 5\n/U(x) /Filter 4 0 R>>")
      .object(3, "(old)");
  const whole = encrypted().table(keys, [1, 2, 3]);

  const updated = encrypted().table(keys, [1, 2, 3]);
  updated.object(3, "(new)").table(`${keys}/Prev ${updated.offsets[0]}`, [3]);

  const hybrid = encrypted().table(keys, [1, 2, 3]);
  const older = hybrid.offsets[0];
  hybrid.stream(4, "/Type/XRef/Root 1 0 R/W[1 1 1]/Index[5 1]", rows(1, 1, 0));
  hybrid.table(`${keys}/XRefStm ${hybrid.offsets[4]}/Prev ${older}`, [3]);

  const streams = encrypted();
  streams.offsets[4] = streams.text.length;
  const places = rows(...[1, 2, 3].flatMap((number) => [1, streams.offsets[number], 0]));
  streams.stream(4, `/Type/XRef${keys}/W[1 1 1]/Index[1 3]`, places).end(streams.offsets[4]);

  const forTheWeb = encrypted("5 0 obj <</Linearized 1>> endobj\n").table(keys, [1, 2]);
  const first = forTheWeb.offsets[0];
  forTheWeb.text = forTheWeb.text.replace(/startxref\n\d+/, "startxref\n0");
  forTheWeb.text = forTheWeb
    .object(3, "(old)")
    .table("/Root 1 0 R", [3])
    .text.replace(/\d+(?=\n%%EOF\n$)/, String(first));
  const toItsRest = `startxref\n${forTheWeb.offsets[0] + 2}`;
  const misleading = { text: forTheWeb.text.replace("startxref\n0", toItsRest) };

  const direct = new FileText().object(1, "<</Pages 3 0 R>>");
  direct.stream(2, "/Filter/FlateDecode", "\x9d\x01 encrypted");
  direct.table("/Root 1 0 R/Encrypt<</Filter/Standard/V 5/U(x)>>", [1, 2]);

  test.each(Object.entries({ whole, updated, hybrid, streams, forTheWeb, misleading, direct }))(
    "is as encrypted as before: %s",
    (_, { text }) => {
      let opened = 0;
      for (let length = text.length; length > 0; length--) {
        for (const rest of ["", "\0\0\0", " >> "]) {
          let file: CrossTable;
          try {
            file = openFile(text.slice(0, length) + rest);
          } catch {
            continue;
          }
          opened++;
          const encryption = file.trailer.getDictionary("Encrypt");
          expect(encryption?.containsKey("U"), text.slice(0, length)).toBe(true);
        }
      }
      expect(opened).toBeGreaterThan(30);
    },
  );

  test("shows the newest version that tells of its encryption", () => {
    const value = (text: string) => plain(openFile(text).getObject(3));
    const behindRoot = ({ text }: FileText) => text.slice(0, text.lastIndexOf("1 0 R") + 5);
    expect([value(updated.text), value(behindRoot(updated))]).toEqual(["(new)", "(old)"]);
    expect(() => value(behindRoot(whole))).toThrow("Invalid cross reference table.");

    // An encrypted file that is attached to another one says nothing of that.
    const open = new FileText().object(1, "<</Filter/Standard>>").stream(2, "", whole.text);
    open.object(3, "(old)").table("/Root 1 0 R", [1, 2, 3]);
    open.object(3, "(new)").table("/Root 1 0 R", [3]);
    expect(value(behindRoot(open))).toBe("(new)");
    const attached = whole.text.replace("\n", "\n%\xe2\xe3\xcf\xd3\n");
    const apart = new FileText().object(1, `<</Length 2 0 R>>stream\n${attached}\nendstream`);
    apart.object(2, `${attached.length}`).object(3, "(new)").table("/Root 1 0 R", [1, 2, 3]);
    expect(value(apart.text.replace(/\d+(?=\n%%EOF\n$)/, "0"))).toBe("(new)");
  });
});

test.each([
  ["was sent as a text with more line ends", (text: string) => text.replaceAll("\n", "\r\r\n")],
  ["was sent as a text with fewer letters", (text: string) => text.replace(/[\x80-\xff]/g, "?")],
  [
    "was sent as a text with other letters",
    (text: string) =>
      `${text.replace(/[\x80-\xff]/g, "\xef\xbf\xbd")}3 0 obj <<>>stream\nWords that can be read`,
  ],
  ["was decrypted", (text: string) => `${text}3 0 obj <</Filter/Standard/U(x)>> endobj`],
])("a damaged file that %s isn't taken for an encrypted one", (_, change) => {
  const packed = latin1Text(deflateSync("A stream"));
  const file = new FileText().object(1, "(old)").stream(2, "/Filter/FlateDecode", packed);
  const { text } = file.table("/Root 1 0 R", [1, 2]);
  expect(plain(openFile(change(text.slice(0, text.indexOf("startxref")))).getObject(1))).toBe(
    "(old)",
  );
});

test.each([
  ["Could not find valid signature (%PDF-)", "no such file"],
  ["Invalid cross reference table.", "%PDF-1.7\n1 0 obj null endobj"],
  ["Invalid cross reference table.", "%PDF-1.7\nxref\n0 1\ngarbage\nstartxref\n9\n%%EOF"],
  [
    "Invalid cross reference table.",
    "%PDF-1.7\nxref\n0 1\n0 0<<0 n\ntrailer<<>>startxref\n9\n%%EOF",
  ],
])("refuses a file with %j", (message, text) => {
  expect(() => openFile(text)).toThrow(message);
});

describe("cross-reference streams", () => {
  const packed = () => {
    const text = new FileText().object(1, "(one)");
    text.stream(3, "/Type/ObjStm/N 2/First 10", "7 0 8 3   42 <</A(x)>>");
    text.offsets[9] = text.text.length;
    return text;
  };

  test("lead to objects of their own and to packed ones", () => {
    const text = packed();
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
    const entries = "/Type/XRef/Size 2/W[0 2 1]/Index[1 1]";
    const file = text
      .stream(9, entries, rows(0, text.offsets[1], 0))
      .end(text.offsets[9])
      .open();
    expect([...file.objectNumbers()]).toEqual([1]);
  });

  test("that end before their last row leave the rest to a search of the file", () => {
    const text = packed();
    const entries = "/Type/XRef/Size 9/W[1 1 1]/Index[1 4000000000]";
    const file = text
      .stream(9, entries, rows(1, text.offsets[1], 0))
      .end(text.offsets[9])
      .open();
    expect([...file.objectNumbers()]).toEqual([1, 3, 7, 8, 9]);
  });

  test.each(["/W[0 0 0]", "/W[1 1 1]/Filter/Unknown", ""])("with %j cannot be read", (entries) => {
    const text = packed();
    text.stream(9, `/Type/XRef/Size 900000000${entries}`, "hXbX").end(text.offsets[9]);
    expect(() => text.open()).toThrow("Invalid cross reference table.");
  });

  test("may list an object stream, or its length, inside itself", () => {
    const text = new FileText();
    text.object(3, "<</Type/ObjStm/N 2/First 8/Length 7 0 R>>stream\n3 0 7 3 1  12\nendstream");
    text.offsets[9] = text.text.length;
    text.stream(9, "/Size 8/W[1 1 1]/Index[3 1 7 1]", rows(2, 3, 0, 2, 3, 1)).end(text.offsets[9]);
    const file = text.open();
    expect(plain(file.getObject(7))).toBe(12);
  });

  test("keep an encrypted file's packed objects closed until its key is known", () => {
    const flip = (data: Uint8Array) => data.map((byte) => byte ^ 1);
    const text = new FileText();
    const data = latin1Text(flip(Buffer.from("7 0 42", "latin1")));
    text.stream(3, "/Type/ObjStm/N 1/First 4", data);
    text.offsets[9] = text.text.length;
    const entries = "/Size 8/W[1 1 1]/Index[3 1 7 1]/Encrypt<<>>";
    text.stream(9, entries, rows(1, text.offsets[3], 0, 2, 3, 0)).end(text.offsets[9]);
    const file = text.open();
    expect(file.getObject(7)).toBeUndefined();
    file.cipher = {
      encryptsStreams: () => true,
      encryptData: (objectNumber, _generation, bytes) => (objectNumber === 3 ? flip(bytes) : bytes),
    };
    expect(plain(file.getObject(7))).toBe(42);
  });
});

describe("repair", () => {
  test("fills in what an unreadable older section would have told", () => {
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
    const file = openFile(text.text.replace("%%EOF\n", "").concat("\n%%EOF"));
    const values = [1, 2, 4, 6].map((objectNumber) => plain(file.getObject(objectNumber)));
    expect(values).toEqual(["(new)", { A: 1 }, "(new)", "(six)"]);
    expect([...file.objectNumbers()]).toEqual([1, 2, 4, 5, 6, 7]);
    expect(file.size).toBe(8);
  });

  test("finds an object that is not where its entry says", () => {
    const text = twoObjects();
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

  test("takes nothing that stands before the header", () => {
    const text = new FileText("----------- 2 0 obj (junk) endobj %PDF-1.7\n");
    const origin = text.text.indexOf("%");
    const file = text.object(1, "(one)").object(2, "(two)");
    file.offsets[2] = origin + 12;
    expect(plain(file.table("", [1, 2], origin).open().getObject(2))).toBe("(two)");
  });

  test.each(["4 0 obj%", "4 0 obj\n%"])("reads comments once, full of headers: %j", (line) => {
    const comment = line.repeat(200_000);
    const text = twoObjects().object(3, comment).table("/Prev 7", [1]);
    expect(plain(text.open().getObject(2))).toBe("(two)");
  });

  test("ends a chain of sections that leads back into itself", () => {
    const text = twoObjects();
    const file = text.table(`/Prev ${text.text.length}`, [1]).open();
    expect(plain(file.getObject(2))).toBe("(two)");
  });
});

describe("a small object stream", () => {
  const tooMuch = "The file unpacks to too much.";

  /** Object 1 and those that follow it are packed; the header says where each begins. */
  const openPacked = (offsets: readonly number[], members: string) => {
    const header = offsets.map((offset, index) => `${index + 1} ${offset} `).join("");
    const data = latin1Text(deflateSync(latin1Bytes(header + members)));
    const entries = `/Type/ObjStm/N ${offsets.length}/First ${header.length}/Filter/FlateDecode`;
    const text = new FileText().stream(50, entries, data);
    text.offsets[51] = text.text.length;
    const places = rows(...offsets.flatMap((_, index) => [2, 50, index]), 1, text.offsets[50], 0);
    const index = `/Index[1 ${offsets.length} 50 1]`;
    return text.stream(51, `/Type/XRef/W[1 1 1]${index}`, places).end(text.offsets[51]).open();
  };

  test("has no room for millions of entries", () => {
    const file = openPacked([0, 6], `[1 2] [${"0 ".repeat(5_000_000)}]`);
    expect(plain(file.getObject(1))).toEqual([1, 2]);
    expect(() => file.getObject(2)).toThrow(tooMuch);
    // Nobody may take a part for the whole later on.
    expect(() => file.getObject(2)).toThrow(tooMuch);
  });

  test("is not read anew for each of its objects", () => {
    const file = openPacked(new Array(40).fill(0), `[${"0 ".repeat(1000)}]`);
    const read = (count: number) =>
      Array.from({ length: count }, (_, index) => file.getObject(index + 1));
    expect(read(3).every((object) => object)).toBe(true);
    expect(() => read(6)).toThrow(tooMuch);
  });

  test("does not decode to any size", () => {
    const members = "(a)".padEnd(40_000_000);
    expect(() => openPacked([0], members).getObject(1)).toThrow(tooMuch);
    expect(plain(openPacked([0], members.slice(0, 20_000_000)).getObject(1))).toBe("(a)");
  });
});
