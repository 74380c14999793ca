/*
 * Builds small PDF files in memory, opens them as documents, changes and saves them, and looks at
 * the resulting bytes. A save yields either a whole new file or the loaded bytes with an update
 * appended, and both ways are tried here. Results are judged by inline snapshots, by reopening the
 * file, by the faults qpdf reports and by the page size a renderer sees. The objects and the file
 * built from them are shared between tests, so a change to either moves the offsets in the
 * snapshots.
 */
import { describe, expect, test } from "vitest";
import { buildFile, stream } from "../../../../tools/testing/build-file.ts";
import { findFaults, runQpdf } from "../../../../tools/testing/qpdf.ts";
import { RenderedFile } from "../../../../tools/testing/renderer.ts";
import { latin1Bytes, latin1Text } from "../../src/bytes.ts";
import { PdfDocument } from "../../src/document/pdf-document.ts";
import { PdfArgumentError } from "../../src/errors.ts";
import {
  PdfArray,
  PdfBoolean,
  PdfDictionary,
  PdfNull,
  PdfReferenceHolder,
  PdfStream,
  PdfString,
} from "../../src/primitives/index.ts";

/**
 * The entry at index i becomes object i + 1, which the references count on: the page is third, so
 * the node's kid is 3 0 R. The width of 200 stands on the node and the page inherits it. The
 * author is a UTF-16 string with its byte order mark, written in hexadecimal.
 */
const objects = [
  "<</Type/Catalog/Pages 2 0 R>>",
  "<</Type/Pages/Kids[3 0 R]/Count 1/MediaBox[0 0 200 100]>>",
  "<</Type/Page/Parent 2 0 R/Contents 4 0 R/Resources<<>>>>",
  stream("", "0 0 50 50 re f"),
  "<</Title(A title)/Author<FEFF00E9>>>",
];
const file = buildFile(objects, "/Info 5 0 R/ID[<01><02>]");
const open = (inputBytes: Uint8Array) => new PdfDocument({ inputBytes });

/** Makes the first page wider and says what an independent program sees. */
function widen(document: PdfDocument): Uint8Array {
  // The page gets a box of its own, which overrides the inherited one, so object 3 alone changes.
  document.pages.at(0).element.addItems("MediaBox", new PdfArray([0, 0, 300, 100]));
  return document.saveSync();
}

function widthOf(saved: Uint8Array): number {
  const rendered = new RenderedFile(saved);
  const [width] = rendered.pageSize(0);
  rendered.close();
  return width;
}

/**
 * Offsets in a snapshot count the raw bytes, before line ends are unified here: the first object
 * stands at 17 because 8 + 2 + 5 + 2 bytes precede it. Bytes outside printable ASCII turn into
 * question marks.
 */
const readable = (bytes: Uint8Array) =>
  latin1Text(bytes)
    .replaceAll("\r\n", "\n")
    .replace(/[^\n -~]/g, "?");

test("gives what it appends to a large file alone, unless it writes that anew", () => {
  const document = open(file);
  widen(document);
  // The addition holds nothing of the loaded bytes, so it makes a sound file only when joined to
  // exactly those bytes. Saving inside widen beforehand doesn't use the change up.
  const addition = document.saveAddition()!;
  const saved = Buffer.concat([file, addition]);
  expect([findFaults(saved), widthOf(saved)]).toEqual(["", 300]);
  // A new password affects the whole file, so there is nothing that could be appended and the
  // result is undefined.
  document.security.userPassword = "secret";
  expect(document.saveAddition()).toBeUndefined();
});

describe("a new document", () => {
  test("has one page and nothing that isn't needed", () => {
    const saved = new PdfDocument().saveSync();
    expect(readable(saved)).toMatchInlineSnapshot(`
      "%PDF-1.7
      %????
      1 0 obj
      <<
      /Type /Catalog
      /Pages 2 0 R
      >>
      endobj
      2 0 obj
      <<
      /Type /Pages
      /Kids [3 0 R]
      /Count 1
      /Resources <<>>

      /MediaBox [0 0 595 842]
      >>
      endobj
      3 0 obj
      <<
      /Type /Pages
      /Kids [4 0 R]
      /Count 1
      /Parent 2 0 R
      >>
      endobj
      4 0 obj
      <<
      /Type /Page
      /Parent 3 0 R
      >>
      endobj
      xref
      0 5
      0000000000 65535 f
      0000000017 00000 n
      0000000072 00000 n
      0000000180 00000 n
      0000000259 00000 n
      trailer
      <<
      /Root 1 0 R
      /Size 5
      >>

      startxref
      312
      %%EOF
      "
    `);
    expect(findFaults(saved)).toBe("");
  });

  test("separates every kind of object from what follows it", () => {
    const document = new PdfDocument();
    // A keyword, a string and an array end differently. Without a separator, the keyword would run
    // into the next one as "trueendobj".
    const values = [new PdfBoolean(true), new PdfString("text"), new PdfArray([1])];
    document.helper.catalog.setArray(
      "Kinds",
      values.map((each) => new PdfReferenceHolder(each)),
    );
    const saved = document.saveSync();
    expect(findFaults(saved)).toBe("");
    expect(open(saved).helper.catalog.getArray("Kinds")!.resolve(0)).toEqual(values[0]);
  });
});

describe("an update", () => {
  test("appends what changed to the file as it was", () => {
    const saved = widen(open(file));
    // The old bytes have to stay in front unchanged, since the new trailer leads back to the old
    // table by /Prev. New offsets count from the start of the whole file: object 3 at 533 is 516
    // loaded bytes plus the 17 of the repeated header.
    expect(saved.subarray(0, file.length)).toEqual(file);
    expect(readable(saved.subarray(file.length))).toMatchInlineSnapshot(`
      "%PDF-1.7
      %????
      3 0 obj
      <<
      /Type /Page
      /Parent 2 0 R
      /Contents 4 0 R
      /Resources <<>>

      /MediaBox [0 0 300 100]
      >>
      endobj
      xref
      0 1
      0000000000 65535 f
      3 1
      0000000533 00000 n
      trailer
      <<
      /Root 1 0 R
      /Info 5 0 R
      /ID [<01> <02>]
      /Prev 312
      /Size 6
      >>

      startxref
      647
      %%EOF
      "
    `);
    expect(findFaults(saved)).toBe("");
  });

  test("of a file with a cross-reference stream packs a hundred objects a stream", () => {
    const document = open(runQpdf(file, ["--object-streams=generate"]));
    // The 250 dictionaries and the changed page make 251 objects, hence streams of 100, 100 and
    // 51.
    const added = Array.from({ length: 250 }, () => new PdfReferenceHolder(new PdfDictionary()));
    document.pages.at(0).element.setArray("Added", added);
    const saved = widen(document);
    expect(findFaults(saved)).toBe("");
    expect(widthOf(saved)).toBe(300);
    const update = latin1Text(saved.subarray(-3000));
    expect([...update.matchAll(/\/N (\d+)/g)].map(([, count]) => count)).toEqual([
      "100",
      "100",
      "51",
    ]);
  });

  test.each(["/Size 8", ""])("gives new objects no number that the file refers to: %s", (size) => {
    // Objects 6 and 8 are referred to but don't exist. With /Size 8, number 8 would look like the
    // next free one. A new object that took either number would suddenly fill the gap in the
    // catalog's array, so both entries must still resolve to undefined after the save.
    const catalog = objects[0].replace("<<", "<</Missing[6 0 R 8 0 R]");
    const document = open(buildFile([catalog, ...objects.slice(1)], size));
    document.documentInformation.modificationDate = new Date();
    const added = [1, 2].map(() => new PdfReferenceHolder(new PdfDictionary()));
    document.pages.at(0).element.setArray("Added", added);
    const missing = open(document.saveSync()).helper.catalog.getArray("Missing");
    expect([missing?.resolve(0), missing?.resolve(1)]).toEqual([undefined, undefined]);
  });

  test("gives way to a whole file when there are no numbers left", () => {
    // This adds a subsection in which object 8388607 is in use, leaving no higher number for the
    // new string. It goes in after the table's other rows, so neither the objects nor the start of
    // the table move.
    const last = "8388607 1\n0000000009 00000 n \ntrailer";
    const document = open(latin1Bytes(latin1Text(file).replace("trailer", last)));
    document.helper.catalog.addItems("New", new PdfReferenceHolder(new PdfString("new")));
    expect(open(document.saveSync()).helper.catalog.getString("New")?.value).toBe("new");
  });

  test("tells others where all objects are if the file does not", () => {
    // A wrong /Prev cuts the update off from the older table. The reader still finds the objects,
    // but others can't, as the first check confirms. The next save therefore has to list them
    // itself rather than lead back to the broken chain.
    const damaged = latin1Text(widen(open(file))).replace(/\/Prev \d+/, "/Prev 7");
    expect(findFaults(latin1Bytes(damaged))).not.toBe("");
    const saved = widen(open(latin1Bytes(damaged)));
    expect(findFaults(saved)).toBe("");
    expect(widthOf(saved)).toBe(300);
  });

  test("leads others to no page whose newest version has lost bytes", () => {
    const packed = latin1Text(widen(open(runQpdf(file, ["--object-streams=generate"]))));
    // The last object stream holds the newest page, 300 wide. Cutting 20 bytes out of its data, a
    // little after the keyword, makes that version unreadable, so the older page with a width of
    // 200 is the one others must be led to.
    const lost = packed.indexOf("stream", packed.lastIndexOf("/ObjStm")) + 20;
    const document = open(latin1Bytes(packed.slice(0, lost) + packed.slice(lost + 20)));
    document.documentInformation.modificationDate = new Date();
    expect(widthOf(document.saveSync())).toBe(200);
  });

  test.each([
    ["the header", 0],
    ["the first byte", 1],
  ])("is seen by others where data precede the header and offsets count from %s", (_, counts) => {
    // These 17 bytes shift the whole file. Offsets counted from the first byte must grow by as
    // much, so 312 becomes 329; counted from the header they stay. Padding keeps the rows of the
    // table at their fixed width, and the row of the free object is left alone.
    const junk = "HTTP/1.1 200 OK\n\n";
    const shifted = latin1Text(file).replace(/\d{10}(?= 0{5} n)|(?<=startxref\n)\d+/g, (offset) =>
      String(Number(offset) + counts * junk.length).padStart(offset.length, "0"),
    );
    const saved = widen(open(latin1Bytes(junk + shifted)));
    expect(widthOf(saved)).toBe(300);
    // Updating the updated file once more shows that the appended section can itself be followed
    // by another.
    expect(widthOf(widen(open(saved)))).toBe(300);
  });
});

describe("a loaded document written anew", () => {
  const rewrite = (inputBytes: Uint8Array) => {
    const document = open(inputBytes);
    document.fileStructure.incrementalUpdate = false;
    return document.saveSync();
  };

  test("keeps what it says about itself, byte for byte", () => {
    const information = open(rewrite(file)).documentInformation.element;
    expect(information.getString("Title")!.value).toBe("A title");
    // The raw data are compared here, since a string written in another encoding could have the
    // same value but different bytes.
    expect(information.getString("Author")!.data).toEqual(Uint8Array.of(0xfe, 0xff, 0, 0xe9));
  });

  test("leaves out what nothing leads to, and has null for what is missing", () => {
    const saved = rewrite(
      buildFile([
        ...objects.slice(0, 2),
        objects[2].replace("<<", "<</A 9 0 R/B[9 0 R]"),
        objects[3],
        "(unused)",
      ]),
    );
    expect(findFaults(saved)).toBe("");
    expect(latin1Text(saved)).not.toContain("unused");
  });
});

test("a repair in the middle of a save brings back nothing that was missing before", () => {
  // Object 5 gets a wrong offset, so that reading it calls for a search through the file. That
  // search also passes an object 9 the table doesn't list. Object 5 must be recovered, while the
  // reference to 9 must stay null, as it was before the search.
  const catalog = objects[0].replace("<<", "<</Missing 9 0 R/Moved 5 0 R");
  const text = latin1Text(buildFile([catalog, ...objects.slice(1)]));
  const moved = text.replace(/\d{10}(?= 00000 n \ntrailer)/, "0000000001");
  const document = open(latin1Bytes(moved.replace("startxref", "9 0 obj (unlisted) endobj\n$&")));
  document.fileStructure.incrementalUpdate = false;
  const saved = open(document.saveSync()).helper.catalog;
  expect(saved.getDictionary("Moved")!.getString("Title")!.value).toBe("A title");
  expect(saved.resolve("Missing")).toBeInstanceOf(PdfNull);
});

test("a document can be saved any number of times", () => {
  for (const document of [new PdfDocument(), open(file)]) {
    const drawing = new PdfStream();
    drawing.write("0 0 10 10 re f ".repeat(100));
    document.helper.catalog.addItems("Drawing", new PdfReferenceHolder(drawing));
    // Going from updates to a whole file and back shows that neither kind of save spoils the next.
    // Within one setting, two saves in a row have to give equal bytes.
    for (const incrementalUpdate of [true, false, true]) {
      document.fileStructure.incrementalUpdate = incrementalUpdate;
      const saved = document.saveSync();
      expect(document.saveSync()).toEqual(saved);
      const { catalog } = open(saved).helper;
      // The stream still has to hold its 1500 plain bytes after several saves, so compressing must
      // not replace the data of the document's own object.
      expect((catalog.resolve("Drawing") as PdfStream).getDecompressedData()).toEqual(
        drawing.dataStream,
      );
    }
  }
});

describe("before a save", () => {
  test("objects prepare themselves and what they bring in, the final ones last", () => {
    const document = new PdfDocument();
    const calls: string[] = [];
    const font = new PdfDictionary();
    font.finalSaveHooks.push(() => calls.push("font"));
    const drawing = new PdfDictionary();
    drawing.beginSaveHooks.push(() => {
      calls.push("drawing");
      drawing.addItems("Font", new PdfReferenceHolder(font));
    });
    const { catalog } = document.helper;
    // The font can be reached from the start, before the drawing is. It still has to come last,
    // because a final hook may run only when no begin hook can bring in anything more. The drawing
    // joins during the save, and its own begin hook must run nevertheless.
    catalog.addItems("Font", new PdfReferenceHolder(font));
    catalog.beginSaveHooks.push(() => {
      calls.push("catalog");
      catalog.addItems("Drawing", new PdfReferenceHolder(drawing));
    });
    document.saveSync();
    expect(calls).toEqual(["catalog", "drawing", "font"]);
  });

  test("a failure leaves the document as it can be saved", () => {
    const document = open(file);
    const { catalog } = document.helper;
    catalog.beginSaveHooks.push(() => {
      throw new Error("not yet");
    });
    expect(() => document.saveSync()).toThrow("not yet");
    // The hook is taken away so that the second save can succeed. It must not find anything half
    // done by the first.
    catalog.beginSaveHooks.pop();
    expect(findFaults(document.saveSync())).toBe("");
  });
});

describe("copies for another document", () => {
  test("share what is shared and lead back into themselves, however long the way", () => {
    const first = new PdfDictionary();
    let last = first;
    // The ring has 100,001 dictionaries, far too many for a copy that calls itself once for each
    // link. Following /Next 100,001 times from the copy has to arrive at the copy again, not at
    // the original.
    for (let i = 0; i < 100_000; i++) {
      const next = new PdfDictionary();
      last.addItems("Next", new PdfReferenceHolder(next));
      last = next;
    }
    last.addItems("Next", new PdfReferenceHolder(first));
    const { crossTable } = new PdfDocument().helper;
    const copy = crossTable.copyOf(first) as PdfDictionary;
    expect(copy).not.toBe(first);
    let end = copy;
    for (let i = 0; i <= 100_000; i++) end = end.getDictionary("Next")!;
    expect(end).toBe(copy);
  });

  test("bring no pages along", () => {
    const source = new PdfDictionary();
    source.addItems("Page", new PdfReferenceHolder(open(file).pages.at(0)));
    const { crossTable } = new PdfDocument().helper;
    // The entry itself is dropped, not just emptied. Copying the page would drag in its parent
    // and, through that, the whole page tree.
    expect((crossTable.copyOf(source) as PdfDictionary).count).toBe(0);
  });
});

test("streams that all lack their end are too much for one file", () => {
  const pages = "<</Type/Pages/Kids[]>>";
  // With its end missing and its length beyond the file, a stream can only run to the end of the
  // file. At 30 bytes or more apiece, the 20,000 streams would come to some 6 GB when read. Blanks
  // as long as "endobj" keep the offsets right. Opening has to succeed; the save is what throws.
  const streams = new Array(20_000).fill("<</Length 99999999>>stream\nabc");
  const references = streams.map((_, index) => `${index + 3} 0 R`).join(" ");
  const catalog = `<</Type/Catalog/Pages 2 0 R/All[${references}]>>`;
  const built = latin1Text(buildFile([catalog, pages, ...streams]));
  const document = open(latin1Bytes(built.replaceAll("endobj", "      ")));
  document.fileStructure.incrementalUpdate = false;
  expect(() => document.saveSync()).toThrow(PdfArgumentError);
});
