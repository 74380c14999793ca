/*
 * Asks whether a file opens without a password, once through reads of a few parts and once from
 * the whole file, and expects the two to agree. The files are made by qpdf from one long plain
 * document, and some are then changed and saved by the engine. Where the end of the file is
 * damaged, the partial search has to answer undefined, which is not the same as no.
 */
import { expect, test } from "vitest";
import { buildFile, stream } from "../../../../tools/testing/build-file.ts";
import { runQpdf } from "../../../../tools/testing/qpdf.ts";
import { latin1Bytes, latin1Text } from "../../src/bytes.ts";
import { findPasswordNeed, needsPassword } from "../../src/document/password-need.ts";
import { PdfDocument } from "../../src/document/pdf-document.ts";

// Long enough that the parts read are few beside the whole, with a table that begins before its last ones.
const plain = buildFile([
  "<</Type/Catalog/Pages 2 0 R>>",
  "<</Type/Pages/Kids[3 0 R]/Count 1>>",
  "<</Type/Page/Parent 2 0 R/MediaBox[0 0 200 100]/Contents 4 0 R/Others 5 0 R>>",
  stream("", " ".repeat(400_000)),
  `[${Array.from({ length: 3000 }, (_, index) => `${index + 6} 0 R`).join(" ")}]`,
  ...Array.from({ length: 3000 }, (_, index) => `[${index}]`),
]);

/**
 * Preserving the streams keeps the 400,000 spaces uncompressed. Packed, the file would be so short
 * that reading less than half of it would prove little.
 */
const protect = (user: string, owner: string, ...options: string[]) =>
  runQpdf(plain, [
    "--allow-weak-crypto",
    "--stream-data=preserve",
    ...encryption(user, owner),
    ...options,
  ]);
/**
 * The closing "--" ends the encryption options, so those that protect appends apply to the whole
 * run.
 */
const encryption = (user: string, owner: string) => ["--encrypt", user, owner, "256", "--"];

function updated(file: Uint8Array, password: string): Uint8Array {
  const document = new PdfDocument({ inputBytes: file, password });
  document.documentInformation.element.setString("Title", "Changed");
  return document.saveSync();
}

async function look(file: Uint8Array) {
  let bytesRead = 0;
  const read = async (start: number, end: number) => {
    // A slice stops at the end of the file, so the count holds the bytes handed out, not those
    // asked for.
    const part = file.slice(start, end);
    bytesRead += part.length;
    return part;
  };
  // The order matters: bytesRead is evaluated after the await, when the search is over. Placed
  // first, it would be 0.
  return { answer: await findPasswordNeed({ size: file.length, read }), bytesRead };
}

// With an owner password alone the user password is empty, so the file is encrypted but opens
// without asking.
test.each<[string, boolean, Uint8Array]>([
  ["no encryption", false, plain],
  ["no encryption, linearized", false, runQpdf(plain, ["--linearize", "--stream-data=preserve"])],
  ["a user password", true, protect("user", "owner")],
  ["an owner password alone", false, protect("", "owner")],
  ["a user password, linearized", true, protect("user", "owner", "--linearize")],
  ["a user password, object streams", true, protect("user", "owner", "--object-streams=generate")],
  ["a user password, then updated", true, updated(protect("user", "owner"), "user")],
  ["an owner password alone, then updated", false, updated(protect("", "owner"), "")],
])("a few parts of a file tell whether it needs a password: %s", async (_, isNeeded, file) => {
  const { answer, bytesRead } = await look(file);
  expect(answer).toBe(isNeeded);
  expect(needsPassword(file)).toBe(isNeeded);
  expect(bytesRead).toBeLessThan(file.length / 2);
});

test("a damaged end leaves the question open, and the whole file answers it", async () => {
  const locked = protect("user", "owner");
  // Latin-1 maps each byte to one character and back, so the encrypted bytes survive the
  // replacement. The offset now points away from the table.
  const moved = latin1Bytes(latin1Text(locked).replace(/startxref\n\d+/, "startxref\n1234"));
  for (const file of [moved, locked.subarray(0, -20)]) {
    expect((await look(file)).answer).toBeUndefined();
    expect(needsPassword(file)).toBe(true);
  }
  const noDocument = latin1Bytes("%PDF-1.7\nnothing more");
  expect((await look(noDocument)).answer).toBeUndefined();
  expect(needsPassword(noDocument)).toBe(false);
});
