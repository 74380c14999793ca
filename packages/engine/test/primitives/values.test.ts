import { describe, expect, test } from "vitest";
import { latin1Bytes, latin1Text } from "../../src/bytes.ts";
import {
  formatNumber,
  formatPdfDate,
  type IPdfObjectTable,
  type IPdfPrimitive,
  type IPdfWriter,
  PdfArray,
  PdfDictionary,
  PdfName,
  PdfNull,
  PdfNumber,
  PdfReference,
  PdfReferenceHolder,
  PdfStream,
  PdfString,
  parsePdfDate,
} from "../../src/primitives/index.ts";

function written(value: IPdfPrimitive): string {
  let text = "";
  const writer: IPdfWriter = {
    position: 0,
    length: 0,
    compressionLevel: "normal",
    encryption: undefined,
    write(data) {
      text += data instanceof Uint8Array ? latin1Text(data) : data;
    },
    getReference: (holder) => holder.reference ?? new PdfReference(99, 0),
  };
  value.save(writer);
  return text;
}

describe("numbers", () => {
  test.each([
    [3, "3"],
    [-12.5, "-12.5"],
    [1 / 3, "0.3333333333"],
    [4e-11, "0"],
    [1e-7, "0.0000001"],
  ])("%d is written %s", (value, text) => expect(formatNumber(value)).toBe(text));

  test("NaN is refused", () => expect(() => new PdfNumber(Number.NaN)).toThrow("is not a number"));
});

describe("names", () => {
  test.each([
    ["A B", "/A#20B"],
    ["", "/"],
    ["a/b(c)", "/a#2Fb#28c#29"],
    ["é", "/#C3#A9"],
    ["A#20B", "/A#20B"],
    ["50#", "/50#23"],
  ])("made from %j", (text, expected) => expect(written(new PdfName(text))).toBe(expected));

  test("a file's spelling is kept and still compares", () => {
    const name = PdfName.fromSource("P#61ge\xe9");
    expect(written(name)).toBe("/P#61ge\xe9");
    expect(name.equals(new PdfName("Page#E9"))).toBe(true);
    const dictionary = new PdfDictionary();
    dictionary.addSource(PdfName.fromSource("T#79pe"), PdfName.fromSource("Page"));
    expect(dictionary.getName("Type")).toBe("Page");
    expect(written(dictionary)).toBe("<<\r\n/T#79pe /Page\r\n>>\r\n");
  });

  test("the readable text", () => expect(PdfName.decodeName("A#20#C3#A9")).toBe("A é"));
});

describe("strings", () => {
  test.each([
    ["", "()"],
    ["a(b\\\r\n", "(a\\(b\\\\\\r\n)"],
    ["é", "(\xfe\xff\x00\xe9)"],
  ])("made from %j", (text, expected) => {
    expect(written(new PdfString(text))).toBe(expected);
    expect(new PdfString(text).value).toBe(text);
  });

  test("read bytes are written back, whatever text they give", () => {
    const data = latin1Bytes("\xfe\xff\x00A\x00\xe9");
    for (const isHex of [true, false]) {
      const string = PdfString.fromBytes(data, isHex);
      expect(string.value).toBe("Aé");
      expect(written(string)).toBe(isHex ? "<FEFF004100E9>" : "(\xfe\xff\x00A\x00\xe9)");
    }
    const string = PdfString.fromBytes(data);
    string.value = "new";
    expect(written(string)).toBe("(new)");
  });
});

test("a text string's mark tells its encoding", () => {
  const texts = [
    "\xfe\xff\x00A\x00",
    "\xff\xfeA\x00\xe9\x00",
    "\xef\xbb\xbf\xc3\xa9",
    "It\x90s \xa0 9 \xe9",
  ];
  expect(texts.map((text) => PdfString.fromBytes(latin1Bytes(text)).value)).toEqual([
    "A\ufffd",
    "Aé",
    "é",
    "It’s € 9 é",
  ]);
});

test("dates keep their wall-clock time", () => {
  const noon = new Date(2024, 2, 1, 12, 0, 0);
  expect(parsePdfDate(formatPdfDate(noon))).toEqual(noon);
  expect(parsePdfDate("D:2023")).toEqual(new Date(2023, 0, 1));
  expect(parsePdfDate("191000101120000")).toEqual(new Date(2000, 0, 1, 12));
  expect(Math.abs(parsePdfDate("soon").getTime() - Date.now())).toBeLessThan(5000);
});

describe("containers", () => {
  test("a dictionary keeps its order and is written line by line", () => {
    const dictionary = new PdfDictionary();
    dictionary.setName("Type", "Catalog");
    dictionary.setNumber("N", 1);
    dictionary.setName("Type", "Other");
    dictionary.setArray("Box", [0, 0, 1.5]);
    expect(written(dictionary)).toBe("<<\r\n/Type /Other\r\n/N 1\r\n/Box [0 0 1.5]\r\n>>\r\n");
  });

  test("a change inside a held container counts, one behind a reference does not", () => {
    const inner = new PdfDictionary();
    const outer = new PdfDictionary();
    outer.addItems("Held", inner);
    outer.freezeChanges();
    expect(outer.changed).toBe(false);
    inner.setNumber("A", 1);
    expect(outer.changed).toBe(true);
    outer.addItems("Held", new PdfReferenceHolder(inner));
    outer.freezeChanges();
    expect(outer.changed).toBe(false);
  });

  test("inherited values stop at a circle of parents", () => {
    const page = new PdfDictionary();
    const parent = new PdfDictionary();
    page.addItems("Parent", parent);
    parent.addItems("Parent", page);
    expect(page.getValue("MediaBox")).toBeUndefined();
    parent.setNumber("Rotate", 90);
    expect((page.getValue("Rotate") as PdfNumber).value).toBe(90);
  });

  test("a rectangle needs four numbers", () => {
    expect(new PdfArray([10, 20, 0, 5]).toRectangle()).toMatchObject({
      x: 0,
      y: 5,
      width: 10,
      height: 15,
    });
    expect(() => new PdfArray([1, 2, 3]).toRectangle()).toThrow("Can't convert to rectangle.");
  });
});

describe("streams", () => {
  test("saving twice writes the same and changes nothing", () => {
    const stream = new PdfStream();
    stream.write("0 0 m 10 10 l S\r\n".repeat(20));
    const first = written(stream);
    expect(first).toContain("/Filter /FlateDecode");
    expect(written(stream)).toBe(first);
    expect(latin1Text(stream.getDecompressedData())).toMatch(/^0 0 m/);
  });

  test("a stream that cannot be decoded whole stays as it was", () => {
    const source = new PdfDictionary();
    source.setName("Filter", "DCTDecode");
    const stream = PdfStream.fromSource(source, latin1Bytes("\xff\xd8"));
    expect(stream.decompress()).toBe(false);
    expect(written(stream)).toBe(
      "<<\r\n/Filter /DCTDecode\r\n/Length 2\r\n>>\r\nstream\r\n\xff\xd8\r\nendstream\r\n",
    );
  });
});

test("what is shared in the source is shared in the copy, pages are left out", () => {
  const copies = new Map<IPdfPrimitive, IPdfPrimitive>();
  const target: IPdfObjectTable = {
    getObject: () => undefined,
    copyOf(source) {
      if (!copies.has(source)) copies.set(source, source.cloneObject(target));
      return copies.get(source)!;
    },
  };
  const font = new PdfDictionary();
  const page = new PdfDictionary();
  page.setName("Type", "Page");
  const resources = new PdfDictionary();
  resources.addItems("A", new PdfReferenceHolder(font));
  resources.addItems("B", new PdfReferenceHolder(font));
  resources.addItems("P", new PdfReferenceHolder(page));
  const copy = resources.cloneObject(target) as PdfDictionary;
  expect(copy.resolve("A")).toBe(copy.resolve("B"));
  expect(copy.resolve("A")).not.toBe(font);
  expect(copy.containsKey("P")).toBe(false);
  expect(page.cloneObject(target)).toBeInstanceOf(PdfNull);
});
