// ISO 32000-2, 7.6: algorithms 1 and 1.A.

import { md5 } from "@noble/hashes/legacy.js";
import { PdfArgumentError } from "../errors.ts";
import { aesDecrypt, aesEncrypt } from "./aes-padding.ts";
import type { EncryptionSettings } from "./encryption-dictionary.ts";
import { rc4 } from "./rc4.ts";

export const invalidPassword = "Cannot open an encrypted document. The password is invalid.";

/** Encrypts and decrypts with the key that a file has. A new password of the document makes a new cipher. */
export class FileCipher {
  readonly #settings: EncryptionSettings;
  /** Unknown in a file that was opened without the password of its attachments. */
  readonly #fileKey: Uint8Array | undefined;

  constructor(settings: EncryptionSettings, fileKey: Uint8Array | undefined) {
    this.#settings = settings;
    this.#fileKey = fileKey;
  }

  get filterName(): string {
    return this.#settings.filterName;
  }

  get encryptsStrings(): boolean {
    return this.#settings.parts.strings;
  }

  /** Whether streams of a /Type are encrypted, if they don't say it themselves. */
  encryptsStreams(type?: string): boolean {
    const { streams, attachments, metadata } = this.#settings.parts;
    if (type === "XRef") return false;
    if (type === "EmbeddedFile") return attachments;
    return streams && (type !== "Metadata" || metadata);
  }

  /** The bytes of one string or stream, encrypted or decrypted for the object that holds it. */
  encryptData(
    objectNumber: number,
    generation: number,
    data: Uint8Array,
    isEncryption: boolean,
  ): Uint8Array {
    const fileKey = this.#fileKey;
    if (!fileKey) throw new PdfArgumentError(invalidPassword, { code: "password" });
    const { method, parts } = this.#settings;
    const isRc4 = method === "V2";
    const key =
      method === "AESV3" ? fileKey : createObjectKey(fileKey, objectNumber, generation, isRc4);
    if (isRc4) return rc4(data, key);
    if (isEncryption) return aesEncrypt(data, key);
    const decrypted = aesDecrypt(data, key);
    const hasPadding = decrypted.length < data.length - 16;
    // Some writers that encrypt attachments alone do it with the file key itself.
    return parts.streams || hasPadding ? decrypted : aesDecrypt(data, fileKey);
  }
}

/** Up to AES-128 each object has a key of its own. */
function createObjectKey(
  fileKey: Uint8Array,
  objectNumber: number,
  generation: number,
  isRc4: boolean,
): Uint8Array {
  const object = [
    objectNumber,
    objectNumber >>> 8,
    objectNumber >>> 16,
    generation,
    generation >>> 8,
  ];
  const salt = isRc4 ? [] : [0x73, 0x41, 0x6c, 0x54];
  const hash = md5(Uint8Array.of(...fileKey, ...object, ...salt));
  return hash.subarray(0, Math.min(fileKey.length + 5, 16));
}
