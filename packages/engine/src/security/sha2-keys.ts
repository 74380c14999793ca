// ISO 32000-2, 7.6: algorithms 2.A, 2.B and 8 to 10.

import { sha256, sha384, sha512 } from "@noble/hashes/sha2.js";
import { concatBytes } from "@noble/hashes/utils.js";
import { equalBytes, latin1Bytes } from "../bytes.ts";
import { randomBytes } from "../random.ts";
import { AesEngine } from "./aes-engine.ts";
import type { EncryptionSettings, PasswordValues } from "./encryption-dictionary.ts";
import { permissionBytes } from "./md5-keys.ts";
import type { FileKeys, OpenedFile, Password } from "./passwords.ts";

/** What an AES-256 file holds for each of its two passwords. */
interface PasswordEntry {
  /** /U or /O: a hash of the password, the salt of that hash, the salt of the wrapping key. */
  readonly check: Uint8Array;
  /** /UE or /OE: the file key, encrypted with a hash of the password. */
  readonly wrappedKey: Uint8Array;
}

/** Revisions 5 and 6: the file key is random and encrypted with either password. */
export function openWithSha2(
  password: Password,
  { O, OE, U, UE }: PasswordValues,
  { revision }: EncryptionSettings,
): OpenedFile | undefined {
  const userKey = unwrapFileKey({ check: U, wrappedKey: UE! }, password.bytes, revision);
  // The hash is slow, and a file that opens without a password has nothing more to tell.
  const isOpen = userKey && password.text === "";
  const ownerKey = isOpen
    ? undefined
    : unwrapFileKey({ check: O, wrappedKey: OE! }, password.bytes, revision, U);
  const fileKey = ownerKey ?? userKey;
  return fileKey && { fileKey, isOwner: ownerKey !== undefined, user: userKey && password };
}

export function createSha2Keys(
  userPassword: Uint8Array,
  ownerPassword: Uint8Array,
  settings: EncryptionSettings,
): FileKeys {
  const fileKey = randomBytes(32);
  const userEntry = wrapFileKey(fileKey, userPassword, settings.revision);
  return addOwner(fileKey, userEntry, ownerPassword, settings);
}

/** The user password, which nobody has to know, goes on opening the file: its entry and the key stay. */
export function replaceOwner(
  { fileKey, values }: FileKeys,
  ownerPassword: Uint8Array,
  settings: EncryptionSettings,
): FileKeys {
  const userEntry = { check: values.U, wrappedKey: values.UE! };
  return addOwner(fileKey, userEntry, ownerPassword, settings);
}

function addOwner(
  fileKey: Uint8Array,
  userEntry: PasswordEntry,
  ownerPassword: Uint8Array,
  settings: EncryptionSettings,
): FileKeys {
  const ownerEntry = wrapFileKey(fileKey, ownerPassword, settings.revision, userEntry.check);
  const values = {
    O: ownerEntry.check,
    U: userEntry.check,
    OE: ownerEntry.wrappedKey,
    UE: userEntry.wrappedKey,
    Perms: createPermissionCheck(fileKey, settings),
  };
  return { fileKey, values };
}

/** The owner's entry is tied to the user's: there `userCheck` is /U. */
function wrapFileKey(
  fileKey: Uint8Array,
  password: Uint8Array,
  revision: number,
  userCheck?: Uint8Array,
): PasswordEntry {
  const salts = randomBytes(16);
  const hash = hashPassword(password, salts.subarray(0, 8), revision, userCheck);
  const key = hashPassword(password, salts.subarray(8), revision, userCheck);
  return { check: concatBytes(hash, salts), wrappedKey: encryptBlocks(fileKey, key) };
}

/** The file key, if the password is right. */
function unwrapFileKey(
  entry: PasswordEntry,
  password: Uint8Array,
  revision: number,
  userCheck?: Uint8Array,
): Uint8Array | undefined {
  const { check, wrappedKey } = entry;
  const hash = hashPassword(password, check.subarray(32, 40), revision, userCheck);
  if (!equalBytes(hash, check.subarray(0, 32))) return undefined;
  const key = hashPassword(password, check.subarray(40, 48), revision, userCheck);
  const fileKey = new Uint8Array(wrappedKey.length);
  new AesEngine(false, key).process(wrappedKey, fileKey);
  return fileKey;
}

/** The /Perms value, a copy of /P that only holders of the file key can make. */
function createPermissionCheck(
  fileKey: Uint8Array,
  { permissionValue, parts }: EncryptionSettings,
): Uint8Array {
  const block = new Uint8Array(16).fill(0xff);
  block.set(permissionBytes(permissionValue));
  block.set(latin1Bytes(`${parts.metadata ? "T" : "F"}adbbbbb`), 8);
  return encryptBlocks(block, fileKey);
}

function encryptBlocks(data: Uint8Array, key: Uint8Array): Uint8Array {
  const result = new Uint8Array(data.length);
  new AesEngine(true, key).process(data, result);
  return result;
}

const digests = [sha256, sha384, sha512];

/** One SHA-256 in revision 5; in revision 6 at least 64 rounds of the standard's slow hash. */
function hashPassword(
  password: Uint8Array,
  salt: Uint8Array,
  revision: number,
  userCheck: Uint8Array = new Uint8Array(),
): Uint8Array {
  let hash: Uint8Array = sha256(concatBytes(password, salt, userCheck));
  if (revision < 6) return hash;
  for (let round = 0, lastByte = 0; round < 64 || lastByte > round - 32; round++) {
    const data = repeatBytes(concatBytes(password, hash, userCheck), 64);
    new AesEngine(true, hash.subarray(0, 16), hash.subarray(16, 32)).process(data, data);
    // The first 16 bytes as one number modulo 3, which is that of their sum.
    const remainder = data.subarray(0, 16).reduce((sum, byte) => sum + byte, 0) % 3;
    hash = digests[remainder](data);
    lastByte = data[data.length - 1];
  }
  return hash.subarray(0, 32);
}

function repeatBytes(data: Uint8Array, count: number): Uint8Array {
  const result = new Uint8Array(data.length * count);
  for (let i = 0; i < count; i++) result.set(data, i * data.length);
  return result;
}
