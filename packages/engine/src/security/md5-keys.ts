// ISO 32000-2, 7.6: algorithms 2 to 7.

import { md5 } from "@noble/hashes/legacy.js";
import { equalBytes } from "../bytes.ts";
import type { EncryptionSettings, PasswordValues } from "./encryption-dictionary.ts";
import {
  type FileKeys,
  type OpenedFile,
  type Password,
  padPassword,
  passwordPadding,
  unpadPassword,
} from "./passwords.ts";
import { rc4 } from "./rc4.ts";

/** What the keys of revisions 2 to 4 depend on besides the passwords. */
export interface Md5KeySettings extends EncryptionSettings {
  /** The first half of the trailer's /ID. */
  readonly fileId: Uint8Array;
}

/** Revisions 2 to 4: the file key is made from the user password, which the owner's decrypts. */
export function openWithMd5(
  password: Password,
  { O, U }: PasswordValues,
  settings: Md5KeySettings,
): OpenedFile | undefined {
  const recovered = recoverUserPassword(password.bytes, O, settings);
  for (const padded of [recovered, padPassword(password.bytes)]) {
    const fileKey = deriveFileKey(padded, O, settings);
    if (!isUserValue(U, fileKey, settings)) continue;
    const isOwner = padded === recovered;
    return { fileKey, isOwner, user: isOwner ? unpadPassword(padded) : password };
  }
  return undefined;
}

export function createMd5Keys(
  userPassword: Uint8Array,
  ownerPassword: Uint8Array,
  settings: Md5KeySettings,
): FileKeys {
  const O = createOwnerValue(ownerPassword, userPassword, settings);
  const fileKey = deriveFileKey(padPassword(userPassword), O, settings);
  return { fileKey, values: { O, U: createUserValue(fileKey, settings) } };
}

/** The key behind a padded user password. */
function deriveFileKey(
  paddedPassword: Uint8Array,
  ownerValue: Uint8Array,
  settings: Md5KeySettings,
): Uint8Array {
  const hash = md5
    .create()
    .update(paddedPassword)
    .update(ownerValue)
    .update(permissionBytes(settings.permissionValue))
    .update(settings.fileId);
  if (settings.revision >= 4 && !settings.parts.metadata) {
    hash.update(new Uint8Array(4).fill(0xff));
  }
  return strengthen(hash.digest(), settings, settings.keyLength / 8);
}

/** The /O value: the padded user password, encrypted with the owner's. */
function createOwnerValue(
  ownerPassword: Uint8Array,
  userPassword: Uint8Array,
  settings: Md5KeySettings,
): Uint8Array {
  const key = deriveOwnerKey(ownerPassword, settings);
  return repeatRc4(padPassword(userPassword), key, passes(settings));
}

/** The padded user password that an owner password gives; nonsense when it is the wrong one. */
function recoverUserPassword(
  ownerPassword: Uint8Array,
  ownerValue: Uint8Array,
  settings: Md5KeySettings,
): Uint8Array {
  const key = deriveOwnerKey(ownerPassword, settings);
  return repeatRc4(ownerValue, key, passes(settings).reverse());
}

/** The /U value, which tells whether a file key is the right one. */
function createUserValue(fileKey: Uint8Array, settings: Md5KeySettings): Uint8Array {
  if (settings.revision < 3) return rc4(passwordPadding, fileKey);
  const hash = md5.create().update(passwordPadding).update(settings.fileId).digest();
  const value = new Uint8Array(32);
  value.set(repeatRc4(hash, fileKey, passes(settings)));
  value.set(passwordPadding.subarray(0, 16), 16);
  return value;
}

/** From revision 3 on only the first half of /U carries anything. */
function isUserValue(value: Uint8Array, fileKey: Uint8Array, settings: Md5KeySettings): boolean {
  const length = settings.revision < 3 ? 32 : 16;
  const expected = createUserValue(fileKey, settings);
  return equalBytes(value.subarray(0, length), expected.subarray(0, length));
}

/** /P as 32 bits, the lowest byte first. */
export function permissionBytes(value: number): Uint8Array {
  return Uint8Array.of(value, value >>> 8, value >>> 16, value >>> 24);
}

function deriveOwnerKey(password: Uint8Array, settings: Md5KeySettings): Uint8Array {
  return strengthen(md5(padPassword(password)), settings, 16);
}

function strengthen(digest: Uint8Array, settings: Md5KeySettings, hashed: number): Uint8Array {
  if (settings.revision >= 3) {
    for (let round = 0; round < 50; round++) digest = md5(digest.subarray(0, hashed));
  }
  return digest.subarray(0, settings.keyLength / 8);
}

/** What the key is varied with in each pass of RC4. */
function passes(settings: Md5KeySettings): number[] {
  return Array.from({ length: settings.revision < 3 ? 1 : 20 }, (_, pass) => pass);
}

function repeatRc4(data: Uint8Array, key: Uint8Array, variations: number[]): Uint8Array {
  return variations.reduce(
    (result, variation) =>
      rc4(
        result,
        key.map((byte) => byte ^ variation),
      ),
    data,
  );
}
