/*
 * Cuts encrypted files short at many places and checks that one that still opens also still tells
 * of its encryption. The sample files are built once, while the describe block is set up, and
 * differ in where /Encrypt stands: in one trailer, in several, or in just one of two sections. The
 * remaining tests look at the opposite mistake, where an open file that is damaged, or has an
 * encrypted one attached, must not be taken for encrypted.
 */
import { deflateSync } from "node:zlib";
import { describe, expect, test } from "vitest";
import { latin1Text } from "../../src/bytes.ts";
import type { CrossTable } from "../../src/io/cross-table.ts";
import { FileText, openFile, plain, rows } from "./loaded-file.ts";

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
  // This section has a /Root but no /Encrypt. When the cut falls between it and the table that
  // follows, it is the last one in the file, yet tells nothing of the encryption.
  hybrid.stream(4, "/Type/XRef/Root 1 0 R/W[1 1 1]/Index[5 1]", rows(1, 1, 0));
  hybrid.table(`${keys}/XRefStm ${hybrid.offsets[4]}/Prev ${older}`, [3]);

  const streams = encrypted();
  streams.offsets[4] = streams.text.length;
  const places = rows(...[1, 2, 3].flatMap((number) => [1, streams.offsets[number], 0]));
  streams.stream(4, `/Type/XRef${keys}/W[1 1 1]/Index[1 3]`, places).end(streams.offsets[4]);

  const forTheWeb = encrypted("5 0 obj <</Linearized 1>> endobj\n").table(keys, [1, 2]);
  const first = forTheWeb.offsets[0];
  // The first startxref of a file made for the web holds 0, and the one at the end leads back to
  // the first section. Here the second section lacks /Encrypt, so what remains after a cut must
  // not be judged by its last trailer alone.
  forTheWeb.text = forTheWeb.text.replace(/startxref\n\d+/, "startxref\n0");
  forTheWeb.text = forTheWeb
    .object(3, "(old)")
    .table("/Root 1 0 R", [3])
    .text.replace(/\d+(?=\n%%EOF\n$)/, String(first));
  // Points the first startxref two bytes into the word xref of the second section, the one without
  // /Encrypt.
  const toItsRest = `startxref\n${forTheWeb.offsets[0] + 2}`;
  const misleading = { text: forTheWeb.text.replace("startxref\n0", toItsRest) };

  const direct = new FileText().object(1, "<</Pages 3 0 R>>");
  // Data packed by zlib has 8 in the low four bits of its first byte. 0x9D has 13 there, so this
  // stream can't be unpacked as it stands.
  direct.stream(2, "/Filter/FlateDecode", "\x9d\x01 encrypted");
  direct.table("/Root 1 0 R/Encrypt<</Filter/Standard/V 5/U(x)>>", [1, 2]);

  test.each(Object.entries({ whole, updated, hybrid, streams, forTheWeb, misleading, direct }))(
    "is as encrypted as before: %s",
    (_, { text }) => {
      let opened = 0;
      for (let length = text.length; length > 0; length--) {
        // The tails imitate a cut that is followed by padding, or by something that closes an open
        // dictionary.
        for (const rest of ["", "\0\0\0", " >> "]) {
          let file: CrossTable;
          try {
            file = openFile(text.slice(0, length) + rest);
          } catch {
            // Refusing a cut file is a fair outcome; opening it without its encryption is not. The
            // count below makes sure that refusals alone can't pass the test.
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
    // Cuts just behind the value of the last /Root, so the newest trailer loses its /Encrypt and
    // /Prev. The updated file then falls back to its older section, and the one with a single
    // section is refused.
    const behindRoot = ({ text }: FileText) => text.slice(0, text.lastIndexOf("1 0 R") + 5);
    expect([value(updated.text), value(behindRoot(updated))]).toEqual(["(new)", "(old)"]);
    expect(() => value(behindRoot(whole))).toThrow("Invalid cross reference table.");

    // An encrypted file that is attached to another one says nothing of that.
    const open = new FileText().object(1, "<</Filter/Standard>>").stream(2, "", whole.text);
    open.object(3, "(old)").table("/Root 1 0 R", [1, 2, 3]);
    open.object(3, "(new)").table("/Root 1 0 R", [3]);
    expect(value(behindRoot(open))).toBe("(new)");
    // The attached file has its own object 3, "(old)", and its own trailer with /Encrypt. The
    // stream's length is a reference and startxref is set to 0, so the search must find that
    // length to step over the attachment as a whole.
    const attached = whole.text.replace("\n", "\n%\xe2\xe3\xcf\xd3\n");
    const apart = new FileText().object(1, `<</Length 2 0 R>>stream\n${attached}\nendstream`);
    apart.object(2, `${attached.length}`).object(3, "(new)").table("/Root 1 0 R", [1, 2, 3]);
    expect(value(apart.text.replace(/\d+(?=\n%%EOF\n$)/, "0"))).toBe("(new)");
  });
});

// Each change leaves signs that could pass for encryption: a stream that may no longer unpack, or
// a leftover /Standard dictionary that no trailer names. For instance, zlib's usual second byte,
// 0x9C, turns into "?" or into the three bytes that UTF-8 has for the replacement character.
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
