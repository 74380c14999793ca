/*
 * Builds small PDF files in memory and checks what PdfDocument reads from them and what it writes
 * when saved. Objects are numbered by their place in the list given to buildFile, so with open the
 * catalog is object 1, the page tree 2, the page 3, and a test's own objects begin at 4.
 * References such as "5 0 R" in the tests rest on that order. What saving did is checked by
 * opening the saved bytes again or by rendering them.
 */
import { describe, expect, test } from "vitest";
import { buildFile, stream } from "../../../../tools/testing/build-file.ts";
import { RenderedFile } from "../../../../tools/testing/renderer.ts";
import { latin1Bytes, latin1Text } from "../../src/bytes.ts";
import { PdfDestination } from "../../src/document/pdf-destination.ts";
import { PdfDocument } from "../../src/document/pdf-document.ts";
import { readMetadata } from "../../src/document/xmp-metadata.ts";
import { PdfStandardFont } from "../../src/fonts/standard-font.ts";
import { PdfPoint } from "../../src/geometry.ts";
import { PdfArray, PdfName, PdfReferenceHolder, PdfString } from "../../src/primitives/index.ts";

/**
 * The box doesn't begin at zero, so a mix-up of file and page coordinates shows. The page is 100
 * wide and 200 high, and its top left corner is (10, 220) in the file.
 */
const page = "<</Type/Page/Parent 2 0 R/MediaBox[10 20 110 220]>>";

/** A document with one page and the given further entries in its catalog. */
function open(catalogEntries: string, ...objects: string[]): PdfDocument {
  const catalog = `<</Type/Catalog/Pages 2 0 R${catalogEntries}>>`;
  const pages = "<</Type/Pages/Kids[3 0 R]/Count 1>>";
  return new PdfDocument({ inputBytes: buildFile([catalog, pages, page, ...objects]) });
}

test.each([
  ["the header", "", "version1_7"],
  ["the catalog, which decides", "/Version/1.4", "version1_4"],
  ["neither, when it is unknown", "/Version/9.9", "version1_7"],
])("the version comes from %s", (_, entries, version) => {
  expect(open(entries).fileStructure.version).toBe(version);
});

test("a file as Node reads it stays as it is", () => {
  // The string begins with the byte order mark of big-endian UTF-16, so its bytes have to be
  // decoded to give "AB".
  const text = "<</Type/Catalog/Pages 2 0 R/Lang(\xfe\xff\0A\0B)>>";
  // Slices of a Node Buffer share its memory, unlike those of a plain Uint8Array, so decoding in
  // place would write into the caller's bytes.
  const inputBytes = Buffer.from(buildFile([text, "<</Type/Pages/Kids[]>>"]));
  const before = Buffer.from(inputBytes);
  const { catalog } = new PdfDocument({ inputBytes }).helper;
  expect(catalog.getString("Lang")!.value).toBe("AB");
  // The second reading would differ if the first had changed the bytes or the string.
  expect(catalog.getString("Lang")!.value).toBe("AB");
  expect(inputBytes.equals(before)).toBe(true);
});

test("a file without a catalog is refused", () => {
  expect(() => new PdfDocument({ inputBytes: buildFile(["<</Size 1>>"]) })).toThrow(
    "Cannot find the PDF catalog information",
  );
});

test("a catalog that the trailer misses is found, by others too once it was saved", () => {
  // The catalog is object 2 here, while object 1, where the other tests have it, is a dictionary
  // with only a title.
  const objects = ["<</Title(T)>>", "<</Type/Catalog/Pages 3 0 R>>", "<</Type/Pages/Kids[4 0 R]>>"];
  const document = new PdfDocument({ inputBytes: buildFile([...objects, "<</Type/Page>>"]) });
  expect(document.pages.count).toBe(1);
  const rendered = new RenderedFile(document.saveSync());
  expect(rendered.pageCount).toBe(1);
  rendered.close();
});

test("pages are searched for when the catalog's lead to nothing", () => {
  const objects = ["<</Type/Catalog/Pages 2 0 R>>", "<</Type/Pages/Kids[3 0 R]>>", page];
  // Matches the last row but one of the cross-reference table, which is that of object 2, the page
  // tree. The replacement marks it as free and is also 20 bytes long, as rows of this table must
  // be. The catalog then points to nothing, but the page in object 3 can still be found.
  const rows = /(?<=\n)\d{10} 00000 n \n(?=\d{10} 00000 n \ntrailer)/;
  const damaged = latin1Text(buildFile(objects)).replace(rows, "0000000000 65535 f \n");
  expect(new PdfDocument({ inputBytes: latin1Bytes(damaged) }).pages.count).toBe(1);
});

test("a catalog of a wrong type is put right, which is no reason to write it again", () => {
  const inputBytes = buildFile(["<</Type/Pages/Pages 2 0 R>>", "<</Type/Pages/Kids[]/Count 0>>"]);
  const document = new PdfDocument({ inputBytes });
  expect(document.helper.catalog.getName("Type")).toBe("Catalog");
  // Correcting the type must not count as a change, since a changed catalog gives the document a
  // new ModDate when it is saved.
  expect(document.helper.catalog.changed).toBe(false);
});

describe("the outline", () => {
  test("has the items that the file links, until a link leads back", () => {
    // Object 5 links to 6, which links back to 5, so the top level has two items whatever Count
    // says. Item 7 is the one child of 5, as its Next is itself, and its First leads back to the
    // root, so it has no children.
    const { bookmarks } = open(
      "/Outlines 4 0 R",
      "<</First 5 0 R/Count 99>>",
      "<</Next 6 0 R/First 7 0 R>>",
      "<</Next 5 0 R>>",
      "<</First 4 0 R/Next 7 0 R>>",
    );
    expect([bookmarks.count, bookmarks.at(0).count, bookmarks.at(1).count]).toEqual([2, 1, 0]);
    expect(bookmarks.at(0).at(0).count).toBe(0);
    for (const index of [-1, 2]) expect(() => bookmarks.at(index)).toThrow("index");
  });

  test("tells what its items are called and where they lead", () => {
    const targets = [
      "/Dest[3 0 R/XYZ 30 200 0]",
      "/Dest/Old",
      "/A<</S/GoTo/D[3 0 R/Fit]>>",
      "/A<</S/GoToR/D/Old>>",
      "",
    ];
    // Item n is object n + 5 and links to n + 6. The last one links to object 10, which doesn't
    // exist, and that ends the list.
    const items = targets.map((target, n) => `<</Title<FEFF0416>${target}/Next ${n + 6} 0 R>>`);
    const entries = "/Outlines 4 0 R/Dests<</Old[3 0 R/FitH 100]>>";
    const document = open(entries, "<</First 5 0 R>>", ...items);
    const found = targets.map((_, index) => {
      const { title, destination } = document.bookmarks.at(index);
      const { x, y } = destination?.location ?? {};
      return [title, destination && document.pages.indexOf(destination.page), x, y];
    });
    // Locations count from the page's top left corner: XYZ 30 200 gives x = 30 - 10 = 20 and y =
    // 220 - 200 = 20, and FitH 100 gives y = 220 - 100 = 120. GoToR leads to another file, so its
    // name isn't looked up here although this file has an "Old" too.
    expect(found).toEqual([
      ["Ж", 0, 20, 20],
      ["Ж", 0, 0, 120],
      ["Ж", 0, 0, 0],
      ["Ж", undefined, undefined, undefined],
      ["Ж", undefined, undefined, undefined],
    ]);
  });

  test("is empty where the file has none", () => {
    expect(open("").bookmarks.count).toBe(0);
  });
});

describe("a named destination", () => {
  // The number in each array tells which entry was found. An entry may be an array, a reference to
  // one, or a dictionary with the array under D. Object 5 lists itself among its kids, so the
  // search has to end in spite of that loop, and its leaves aren't in the order of their names.
  const document = open(
    "/Dests<</Old 4 0 R>>/Names<</Dests 5 0 R>>",
    "<</D[1]>>",
    "<</Kids[7 0 R 6 0 R 5 0 R]>>",
    "<</Limits[(N)(Z)]/Names[(N)[2](Q)8 0 R(Z)<</D[4]>>]>>",
    "<</Limits[(A)(M)]/Names[(A)[5](AB)[6](M)[7]]>>",
    "[3]",
  );

  const find = (name: PdfName | PdfString) =>
    document.helper.getNamedDestination(name)?.toNumbers();

  test("is found by its bytes", () => {
    // Besides the six names there are some that fall between two entries, such as "AA", and some
    // outside the limits of both leaves, such as "0" and "ZZ".
    const names = ["A", "AA", "AB", "ABC", "M", "N", "Q", "Z", "", "0", "ZZ"];
    const found = names.flatMap((name) => (find(new PdfString(name)) ?? []).map((n) => [name, n]));
    expect(Object.fromEntries(found)).toEqual({ A: 5, AB: 6, M: 7, N: 2, Q: 3, Z: 4 });
  });

  test("may be a name of its own", () => {
    // Names are looked up in the catalog's Dests dictionary, strings in the name tree.
    expect([find(new PdfName("Old")), find(new PdfName("New"))]).toEqual([[1], undefined]);
  });
});

test("a destination is written in the page's own coordinates", () => {
  const loaded = open("").pages.at(0);
  const created = new PdfDocument().pages.add();
  // The first element is the page, so only the mode and its numbers are compared.
  const written = (destination: PdfDestination) =>
    destination.element.elements.slice(1).map((element) => String(element));
  expect(written(new PdfDestination(loaded))).toEqual(["/XYZ", "10", "220", "0"]);
  const destination = new PdfDestination(created, new PdfPoint(10, 20));
  // The point counts from inside the new page's margins: 40 + 10 is 50 from the left, and 842 - 40
  // - 20 is 782 from the bottom.
  expect(written(destination)).toEqual(["/XYZ", "50", "782", "0"]);
  destination.mode = "fitH";
  expect(written(destination)).toEqual(["/FitH", "782"]);
  destination.page = loaded;
  destination.mode = "fitToPage";
  expect(written(destination)).toEqual(["/Fit"]);
});

describe("the date of the last change", () => {
  const openWithInformation = () =>
    new PdfDocument({
      inputBytes: buildFile(
        ["<</Type/Catalog/Pages 2 0 R>>", "<</Type/Pages/Kids[]/Count 0>>", "<</Title(T)>>"],
        "/Info 3 0 R",
      ),
    });
  const savedDate = (document: PdfDocument) =>
    new PdfDocument({ inputBytes: document.saveSync() }).documentInformation.element.get("ModDate");

  test("is set with a changed catalog, and otherwise left alone", () => {
    const document = openWithInformation();
    // The same document is saved twice, so this first saving must not set a date either.
    expect(savedDate(document)).toBeUndefined();
    document.helper.catalog.setName("PageMode", "UseNone");
    expect(savedDate(document)).toBeDefined();
  });
});

describe("XMP metadata", () => {
  const read = (xml: string, entries = "") =>
    readMetadata(open("/Metadata 4 0 R", stream(`/Type/Metadata${entries}`, xml)));

  test("tell what their prefixes stand for", () => {
    // The inner element gives the prefix x another meaning, but the first one is kept. The default
    // namespace is listed under an empty prefix.
    const xml = '<?xpacket?><x:a xmlns:x="one"><b xmlns="two"><x:c xmlns:x="three"/></b></x:a>';
    expect([...read(xml)!.namespaces]).toEqual([
      ["x", "one"],
      ["", "two"],
    ]);
  });

  test.each(["", "no XML", "<a>", "<a>\xff</a>", '<!DOCTYPE a [<!ENTITY b "c">]><a>&b;</a>'])(
    "are absent when they can't be trusted: %s",
    (xml) => expect(read(xml)).toBeUndefined(),
  );

  test("are absent when they can't be unpacked", () => {
    // PDF defines no predictor 99, so unpacking fails, and the metadata count as absent instead of
    // raising an error.
    const entries = "/Filter/FlateDecode/DecodeParms<</Predictor 99>>";
    expect(read("x\x9cK\x04\0\0b\0b", entries)).toBeUndefined();
    expect(readMetadata(new PdfDocument())).toBeUndefined();
  });
});

test("a document says how hard its content is packed", () => {
  const document = new PdfDocument();
  const { graphics } = document.pages.add();
  const font = new PdfStandardFont("helvetica", 9);
  // The last number drawn is 299 squared, 89401, which the unpacked file must show as plain text.
  for (let number = 0; number < 300; number++) graphics.drawString(String(number ** 2), font);
  const [plain, fast, small] = (["none", "bestSpeed", "best"] as const).map((level) => {
    // The level takes effect at saving, so one document can give all three files.
    document.compressionLevel = level;
    return document.saveSync();
  });
  expect(latin1Text(plain)).toContain("(89401)");
  expect(small.length).toBeLessThan(fast.length);
  expect(fast.length).toBeLessThan(plain.length);
});

test("saving asynchronously gives the same file", async () => {
  const document = open("");
  // The array is reached only through a reference, so saving has to write it as an object of its
  // own, and both ways of saving must do so alike.
  document.helper.catalog.addItems("Extra", new PdfReferenceHolder(new PdfArray([1])));
  expect(await document.save()).toEqual(document.saveSync());
});
