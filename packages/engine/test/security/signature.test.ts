/*
 * Saves documents with signature dictionaries and checks the bytes around /Contents, with and
 * without a password. One test measures the byte ranges that saving fills in, the other makes sure
 * that encryption leaves the contents alone. Both open a saved file again and compare what is read
 * with its raw bytes.
 */
import { expect, test } from "vitest";
import { findFaults } from "../../../../tools/testing/qpdf.ts";
import { latin1Text } from "../../src/bytes.ts";
import { PdfDocument } from "../../src/document/pdf-document.ts";
import { PdfDictionary, PdfReferenceHolder, PdfString } from "../../src/primitives/index.ts";
import { PdfSignatureDictionary } from "../../src/security/pdf-signature.ts";

test.each(["", "secret"])(
  "each signature's byte range leaves out its contents: '%s'",
  (password) => {
    const document = new PdfDocument();
    for (const name of ["First", "Second"]) {
      const dictionary = new PdfDictionary();
      dictionary.setString("Name", name);
      const signature = new PdfSignatureDictionary(document, dictionary);
      document.helper.catalog.addItems(name, new PdfReferenceHolder(signature));
    }
    document.security.userPassword = password;
    // Saving twice makes the second file start from dictionaries that were filled in once already;
    // the checks below look at the second file only.
    document.saveSync();
    const file = document.saveSync();

    expect(findFaults(file, password)).toBe("");
    const opened = new PdfDocument({ inputBytes: file, password });
    const starts = ["First", "Second"].map((name) => {
      const dictionary = opened.helper.catalog.getDictionary(name)!;
      expect(dictionary.getString("Name")!.value).toBe(name);
      expect(dictionary.getString("Contents")!.data).toEqual(new Uint8Array(16384));
      const [start, length, next, rest] = dictionary.getArray("ByteRange")!.toNumbers()!;
      // The gap holds 16384 zero bytes as 32768 hexadecimal digits plus two angle brackets, hence
      // 32770, and the second range must reach the end of the file.
      expect([start, next - length, next + rest]).toEqual([0, 32770, file.length]);
      expect(latin1Text(file, length, next)).toBe(`<${"0".repeat(32768)}>`);
      return length;
    });
    // Two different starts show that neither signature was given the gap of the other.
    expect(new Set(starts).size).toBe(2);
  },
);

test("the contents of a signature stay as they are in an encrypted file", () => {
  const document = new PdfDocument();
  const signature = new PdfDictionary();
  signature.addItems("Contents", PdfString.fromBytes(Uint8Array.of(1, 2, 3)));
  signature.setArray("ByteRange", [0, 1, 2, 3]);
  document.helper.catalog.addItems("Signature", new PdfReferenceHolder(signature));
  document.security.userPassword = "secret";

  const opened = new PdfDocument({ inputBytes: document.saveSync(), password: "secret" });
  opened.helper.catalog.getDictionary("Signature")!.setString("Reason", "none");
  const updated = opened.saveSync();
  // Three parts mean that the digits occur twice in clear: as first saved, and in the dictionary
  // written again for /Reason.
  expect(latin1Text(updated).split("/Contents <010203>").length).toBe(3);
});
