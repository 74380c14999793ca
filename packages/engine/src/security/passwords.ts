// ISO 32000-2, 7.6: the passwords of algorithms 2 and 2.A.

import { equalBytes, latin1Text, utf8Bytes, utf8Text } from "../bytes.ts";
import { decodePdfDocText, encodePdfDocText } from "../primitives/pdf-doc-encoding.ts";
import type { PasswordValues } from "./encryption-dictionary.ts";

/** A password as it is typed, with the bytes that a file's keys are made from. */
export interface Password {
  readonly text: string;
  readonly bytes: Uint8Array;
}

/** What a password tells of the file that it opens. */
export interface OpenedFile {
  readonly fileKey: Uint8Array;
  /** Whether it is the owner's. */
  readonly isOwner: boolean;
  /** What opens the file as its user, where that is known. */
  readonly user: Password | undefined;
}

/** The key that encrypts a file, and the values from which its passwords give it. */
export interface FileKeys {
  readonly fileKey: Uint8Array;
  readonly values: PasswordValues;
}

export const emptyPassword: Password = { text: "", bytes: new Uint8Array() };

/** A new password. Up to revision 4 readers agree on Latin-1 and, for all that it lacks, on UTF-8. */
export function toPassword(text: string, revision: number): Password {
  const short = revision < 5 ? encodePdfDocText(text) : undefined;
  return { text, bytes: short && latin1Text(short) === text ? short : utf8Bytes(text) };
}

/** Longer passwords of AES-256 files are cut to this by most writers. */
const longestUnicodePassword = 127;

/**
 * The byte forms in which a typed password may have gone into a file, the likeliest first. Up to
 * revision 4 writers use either UTF-8 or PDFDocEncoding; later ones UTF-8, with or without
 * normalising the text (SASLprep, RFC 4013).
 */
export function passwordForms(text: string, revision: number): Password[] {
  const bytes = utf8Bytes(text);
  const other =
    revision < 5
      ? encodePdfDocText(text)
      : utf8Bytes(normalisePassword(text)).subarray(0, longestUnicodePassword);
  const forms = other && !equalBytes(bytes, other) ? [bytes, other] : [bytes];
  return forms.map((form) => ({ text, bytes: form }));
}

function normalisePassword(text: string): string {
  return text
    .replace(/[\u00a0\u1680\u2000-\u200b\u202f\u205f\u3000]/g, " ")
    .replace(
      /\u034f|[\u180b-\u180d]|[\u200c-\u200d]|[\ufe00-\ufe0f]|[\u00ad\u1806\u2060\ufeff]/g,
      "",
    )
    .normalize("NFKC");
}

/** Fills up short passwords, as the PDF standard gives it. */
export const passwordPadding = Uint8Array.of(
  ...[0x28, 0xbf, 0x4e, 0x5e, 0x4e, 0x75, 0x8a, 0x41, 0x64, 0x00, 0x4e, 0x56, 0xff, 0xfa, 0x01],
  ...[0x08, 0x2e, 0x2e, 0x00, 0xb6, 0xd0, 0x68, 0x3e, 0x80, 0x2f, 0x0c, 0xa9, 0xfe, 0x64, 0x53],
  ...[0x69, 0x7a],
);

/** The 32 bytes that stand for a password up to revision 4. */
export function padPassword(bytes: Uint8Array): Uint8Array {
  const padded = new Uint8Array(32);
  const length = Math.min(bytes.length, 32);
  padded.set(bytes.subarray(0, length));
  padded.set(passwordPadding.subarray(0, 32 - length), length);
  return padded;
}

/** The password behind its padded form. */
export function unpadPassword(padded: Uint8Array): Password {
  let length = 0;
  while (!equalBytes(padded.subarray(length), passwordPadding.subarray(0, 32 - length))) length++;
  const bytes = padded.subarray(0, length);
  return { text: utf8Text(bytes) ?? decodePdfDocText(bytes), bytes };
}
