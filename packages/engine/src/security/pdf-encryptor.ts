// ISO 32000-2, 7.6: the standard security handler and crypt filters.

import { PdfArgumentError } from "../errors.ts";
import { dereference, PdfArray, PdfDictionary, PdfNull, PdfString } from "../primitives/index.ts";
import { randomBytes } from "../random.ts";
import { type EncryptedParts, FileCipher, invalidPassword } from "./file-cipher.ts";
import {
  createOwnerValue,
  createUserValue,
  deriveFileKey,
  isUserValue,
  recoverUserPassword,
} from "./md5-keys.ts";
import {
  emptyPassword,
  type Password,
  padPassword,
  passwordForms,
  toPassword,
  unpadPassword,
} from "./passwords.ts";
import {
  fromPermissionBits,
  isEverything,
  type PdfPermissionsFlags,
  toPermissionBits,
} from "./pdf-permissions.ts";
import { createPermissionCheck, unwrapFileKey, wrapFileKey } from "./sha2-keys.ts";

/** The key length in bits and the /V and /R that a document with changed settings gets. */
const algorithms = {
  rc4x40Bit: { keyLength: 40, version: 1, revision: 2, method: "V2" },
  rc4x128Bit: { keyLength: 128, version: 2, revision: 3, method: "V2" },
  aesx128Bit: { keyLength: 128, version: 4, revision: 4, method: "AESV2" },
  aesx256Bit: { keyLength: 256, version: 5, revision: 5, method: "AESV3" },
  aesx256BitRevision6: { keyLength: 256, version: 5, revision: 6, method: "AESV3" },
} as const;

export type PdfEncryptionAlgorithm = keyof typeof algorithms;

/** How a document is locked that was not encrypted before. */
const defaultAlgorithm: PdfEncryptionAlgorithm = "rc4x128Bit";

export type PdfEncryptionOptions =
  "encryptAllContents" | "encryptAllContentsExceptMetadata" | "encryptOnlyAttachments";

/** The entries of the encryption dictionary that are made from the passwords. */
interface PasswordValues {
  readonly O: Uint8Array;
  readonly U: Uint8Array;
  readonly OE?: Uint8Array;
  readonly UE?: Uint8Array;
  readonly Perms?: Uint8Array;
}

const allParts: EncryptedParts = {
  strings: true,
  streams: true,
  attachments: true,
  metadata: true,
};

/** As /P: all bits but the lowest two, which stand for nothing. */
const everything = ~3;

/** The crypt filter that we write, and the one that leaves everything in clear. */
const standardFilter = "StdCF";
const plainFilter = "Identity";

/** The standard security handler of one document: its passwords, its settings and its keys. */
export class PdfEncryptor {
  #algorithm = defaultAlgorithm;
  #keyLength: number = algorithms[defaultAlgorithm].keyLength;
  #version: number = algorithms[defaultAlgorithm].version;
  #revision: number = algorithms[defaultAlgorithm].revision;
  #permissionFlags: readonly PdfPermissionsFlags[] = ["none"];
  #permissionValue = 192;
  /** Unknown in an AES-256 file whose owner opened it with another password. */
  #user: Password | undefined = emptyPassword;
  #owner = emptyPassword;
  #isOwner = true;
  /** Nobody knows the owner password, so that the permissions hold for everybody. */
  #isOwnerless = false;
  #firstId: Uint8Array | undefined;
  #values: PasswordValues | undefined;
  #fileKey: Uint8Array | undefined;
  /** Whether the values and the key are those of the present settings. */
  #isDerived = false;
  #isOn = true;
  #parts = allParts;
  #filterName = standardFilter;

  get userPassword(): string {
    return this.#user?.text ?? "";
  }

  set userPassword(text: string) {
    if (text === this.#user?.text) return;
    this.#user = toPassword(text, algorithms[this.#algorithm].revision);
    // Attachments alone are protected by this password or not at all.
    if (text === "") this.encryptOnlyAttachment = false;
    this.#renewSettings();
  }

  get ownerPassword(): string {
    return this.#owner.text;
  }

  set ownerPassword(text: string) {
    if (text === this.#owner.text) return;
    this.#owner = toPassword(text, algorithms[this.#algorithm].revision);
    this.#renewSettings();
  }

  /** Whether whoever opened the file may do anything with it. */
  get isUnlimited(): boolean {
    return this.#isOwner || (this.hasFileKey && isEverything(this.#permissionFlags));
  }

  /** Lets a file open without a password, but with the limits that its unknown owner has set. */
  removeUserPassword(): void {
    this.#isOwnerless = true;
    this.userPassword = "";
  }

  /** Whoever knows the password may do everything, but for what an unknown owner has forbidden. */
  lock(password: string): void {
    this.#isOwnerless = !this.isUnlimited;
    if (!this.#isOwnerless) {
      this.#permissionValue = everything;
      this.#permissionFlags = fromPermissionBits(everything);
    }
    this.#algorithm = "aesx256BitRevision6";
    // Some programs prepare what is typed as the standard says, others don't. They find it as the owner's or the user's.
    const forms = passwordForms(password, algorithms[this.#algorithm].revision);
    this.#user = forms[0];
    // Of invisible signs alone nothing would be left, and the file would open without a password.
    this.#owner = forms.findLast(({ bytes }) => bytes.length > 0) ?? emptyPassword;
    this.#parts = allParts;
    this.#renewSettings();
  }

  get permissions(): readonly PdfPermissionsFlags[] {
    return this.#permissionFlags;
  }

  set permissions(flags: readonly PdfPermissionsFlags[]) {
    this.#renewSettings();
    this.#permissionFlags = [...flags];
    const value = (toPermissionBits(flags) | ~0xf3f) & ~3;
    this.#permissionValue = this.#revision > 2 ? value & 0xfff : value;
  }

  get encryptMetadata(): boolean {
    return this.#parts.metadata;
  }

  set encryptMetadata(metadata: boolean) {
    this.#parts = { ...this.#parts, metadata };
    this.#isDerived = false;
  }

  /** Strings stay in clear, and so do all streams but the embedded files. */
  get encryptOnlyAttachment(): boolean {
    const { strings, streams, attachments } = this.#parts;
    return !strings && !streams && attachments;
  }

  set encryptOnlyAttachment(value: boolean) {
    this.#parts = { ...this.#parts, strings: !value, streams: !value, attachments: true };
    this.#isDerived = false;
  }

  get encryptionOptions(): PdfEncryptionOptions {
    if (this.encryptOnlyAttachment) return "encryptOnlyAttachments";
    return this.encryptMetadata ? "encryptAllContents" : "encryptAllContentsExceptMetadata";
  }

  /**
   * Whether a whole file is written encrypted: it has a password or grants something. The setter is
   * a switch that turns encryption off whatever the settings are.
   */
  get encrypt(): boolean {
    const hasPassword = this.#user?.text !== "" || this.#owner.text !== "" || this.#isOwnerless;
    return this.#isOn && (hasPassword || this.#permissionFlags.join() !== "none");
  }

  set encrypt(value: boolean) {
    this.#isOn = value;
  }

  /** Whether the key is known, which in a file that was read takes one of its passwords. */
  get hasFileKey(): boolean {
    return this.#fileKey !== undefined;
  }

  /** The trailer's /ID. */
  get fileID(): PdfArray {
    return new PdfArray([
      PdfString.fromBytes(this.#getFirstId()),
      PdfString.fromBytes(this.#getFirstId()),
    ]);
  }

  /** What encrypts with the present keys, also when the passwords change later. */
  get cipher(): FileCipher {
    this.#derive();
    const { method } = algorithms[this.#algorithm];
    const [fileKey, parts, filterName] = [this.#fileKey, this.#parts, this.#filterName];
    return new FileCipher({ method, fileKey, parts, filterName });
  }

  /** Takes over a file's encryption dictionary; the key comes with {@link checkPassword}. */
  readFromDictionary(dictionary: PdfDictionary): void {
    const handler = dictionary.getName("Filter") ?? "Standard";
    if (handler !== "Standard") {
      throw new PdfArgumentError("Invalid Format: Unsupported security filter", {
        code: "unsupported",
        value: handler,
      });
    }
    this.#version = dictionary.getInt("V");
    this.#revision = dictionary.getInt("R");
    if (this.#version === 4 && this.#revision !== 4) {
      throw new PdfArgumentError(
        "Invalid Format: V and R entries of the Encryption dictionary does not match.",
        { code: "damaged" },
      );
    }
    this.#permissionValue = dictionary.getInt("P");
    this.#permissionFlags = fromPermissionBits(this.#permissionValue);
    const filter = this.#version < 4 ? undefined : this.#readCryptFilter(dictionary);
    const method = filter?.getName("CFM") ?? "V2";
    this.#keyLength = readKeyLength(dictionary, this.#version, filter);
    if (this.#version === 5) {
      this.#algorithm = this.#revision === 6 ? "aesx256BitRevision6" : "aesx256Bit";
    } else if (method !== "V2") {
      this.#algorithm = "aesx128Bit";
    } else {
      this.#algorithm = this.#keyLength === 40 ? "rc4x40Bit" : "rc4x128Bit";
    }
    const metadata = this.#version < 4 || dictionary.getBoolean("EncryptMetadata") !== false;
    this.#parts = { ...this.#parts, metadata };
    this.#values = readPasswordValues(dictionary, this.#version);
    this.#fileKey = undefined;
    this.#isOwner = false;
    this.#isDerived = true;
  }

  /** Sets what is encrypted and gives the filter that says how. */
  #readCryptFilter(dictionary: PdfDictionary): PdfDictionary {
    const streams = dictionary.getName("StmF") ?? plainFilter;
    const strings = dictionary.getName("StrF") ?? plainFilter;
    const attachments = dictionary.getName("EFF") ?? streams;
    const filters = dictionary.getDictionary("CF");
    const named = [streams, strings, attachments].find((name) => filters?.getDictionary(name));
    this.#filterName = named ?? standardFilter;
    const filter = filters?.getDictionary(this.#filterName);
    if (!filter?.getName("CFM")) throw invalidDictionary();
    this.#parts = {
      ...allParts,
      strings: strings !== plainFilter,
      streams: streams !== plainFilter,
      attachments: attachments !== plainFilter,
    };
    return filter;
  }

  /** Writes the entries of the encryption dictionary and returns it. */
  saveToDictionary(dictionary: PdfDictionary): PdfDictionary {
    const { method } = algorithms[this.#algorithm];
    if (this.encryptOnlyAttachment && method === "V2") {
      throw new PdfArgumentError(
        "Encrypt only attachment is supported in AES algorithm with 128, 256 and 256Revision6 encryptions only.",
        { value: this.#algorithm },
      );
    }
    this.#derive();
    for (const key of ["CF", "StmF", "StrF", "EFF", "EncryptMetadata", "OE", "UE", "Perms"]) {
      dictionary.remove(key);
    }
    dictionary.setName("Filter", "Standard");
    dictionary.setNumber("P", this.#permissionValue);
    for (const [key, value] of Object.entries(this.#values!)) {
      dictionary.addItems(key, PdfString.fromBytes(value));
    }
    dictionary.setNumber("Length", this.#keyLength);
    dictionary.setNumber("R", this.#revision);
    dictionary.setNumber("V", this.#version);
    if (this.#version >= 4) {
      const { strings, streams, attachments, metadata } = this.#parts;
      const filterOf = (isEncrypted: boolean) => (isEncrypted ? this.#filterName : plainFilter);
      dictionary.setName("StmF", filterOf(streams));
      dictionary.setName("StrF", filterOf(strings));
      if (attachments !== streams) dictionary.setName("EFF", filterOf(attachments));
      if (!metadata) dictionary.setBoolean("EncryptMetadata", false);
      dictionary.addItems("CF", this.#createCryptFilters(method));
    }
    dictionary.encrypt = false;
    dictionary.archive = false;
    return dictionary;
  }

  #createCryptFilters(method: string): PdfDictionary {
    const filter = new PdfDictionary();
    if (this.encryptOnlyAttachment) filter.setName("Type", "CryptFilter");
    filter.setName("CFM", method);
    filter.setName("AuthEvent", this.encryptOnlyAttachment ? "EFOpen" : "DocOpen");
    filter.setNumber("Length", this.#keyLength / 8);
    const filters = new PdfDictionary();
    filters.addItems(this.#filterName, filter);
    return filters;
  }

  /**
   * Tries a password as the owner's and as the user's. Without `isStrict` a wrong one passes too, but
   * gives no key.
   */
  checkPassword(password: string, firstId: PdfString, isStrict: boolean): boolean {
    const previousId = this.#firstId;
    this.#firstId = firstId.data;
    this.#fileKey = undefined;
    for (const form of passwordForms(password, this.#revision)) {
      if (this.#version === 5 ? this.#tryUnwrapping(form) : this.#tryDeriving(form)) return true;
    }
    if (!isStrict) return true;
    this.#firstId = previousId;
    return false;
  }

  /** Revisions 2 to 4: the file key is made from the user password, which the owner's decrypts. */
  #tryDeriving(password: Password): boolean {
    const { O, U } = this.#values!;
    const settings = this.#getKeySettings();
    const recovered = recoverUserPassword(password.bytes, O, settings);
    for (const padded of [recovered, padPassword(password.bytes)]) {
      const fileKey = deriveFileKey(padded, O, settings);
      if (!isUserValue(U, fileKey, settings)) continue;
      this.#fileKey = fileKey;
      this.#isOwner = padded === recovered;
      this.#user = this.#isOwner ? unpadPassword(padded) : password;
      if (this.#isOwner) this.#owner = password;
      return true;
    }
    return false;
  }

  /** Revisions 5 and 6: the file key is random and encrypted with either password. */
  #tryUnwrapping(password: Password): boolean {
    const { O, OE, U, UE } = this.#values!;
    const ownerEntry = { check: O, wrappedKey: OE! };
    const userEntry = { check: U, wrappedKey: UE! };
    const userKey = unwrapFileKey(userEntry, password.bytes, this.#revision);
    // The hash is slow, and a file that opens without a password has nothing more to tell.
    const isOpen = userKey && password.text === "";
    const ownerKey = isOpen
      ? undefined
      : unwrapFileKey(ownerEntry, password.bytes, this.#revision, U);
    this.#fileKey = ownerKey ?? userKey;
    this.#isOwner = ownerKey !== undefined;
    if (ownerKey) this.#owner = password;
    if (this.#fileKey) this.#user = userKey && password;
    return this.#fileKey !== undefined;
  }

  /** After a change nothing of a file's own version is kept but its algorithm. */
  #renewSettings(): void {
    const { keyLength, version, revision } = algorithms[this.#algorithm];
    this.#keyLength = keyLength;
    this.#version = version;
    this.#revision = revision;
    if (!this.encryptOnlyAttachment) {
      // Earlier versions cannot say that their metadata are in clear.
      this.#parts = { ...allParts, metadata: version < 4 || this.encryptMetadata };
    }
    this.#isDerived = false;
  }

  #derive(): void {
    if (this.#isDerived) return;
    if (this.#version === 5) this.#deriveWrappedKeys();
    else this.#deriveFromPasswords();
    this.#isDerived = true;
  }

  #deriveFromPasswords(): void {
    const settings = this.#getKeySettings();
    const user = this.#user!;
    const O = createOwnerValue(this.#getOwnerBytes(), user.bytes, settings);
    this.#fileKey = deriveFileKey(padPassword(user.bytes), O, settings);
    this.#values = { O, U: createUserValue(this.#fileKey, settings) };
  }

  #deriveWrappedKeys(): void {
    const user = this.#user;
    const revision = this.#revision;
    // An unknown user password goes on opening the file if its entry and the key stay.
    if (user) this.#fileKey = randomBytes(32);
    const fileKey = this.#fileKey!;
    const userEntry = user
      ? wrapFileKey(fileKey, user.bytes, revision)
      : { check: this.#values!.U, wrappedKey: this.#values!.UE! };
    const ownerEntry = wrapFileKey(fileKey, this.#getOwnerBytes(), revision, userEntry.check);
    this.#values = {
      O: ownerEntry.check,
      U: userEntry.check,
      OE: ownerEntry.wrappedKey,
      UE: userEntry.wrappedKey,
      Perms: createPermissionCheck(fileKey, this.#permissionValue, this.encryptMetadata),
    };
  }

  /** A document without an owner password of its own has the user's for it, or none if that is unknown. */
  #getOwnerBytes(): Uint8Array {
    const user = this.#user;
    const owner = this.#owner;
    if (this.#isOwnerless) return randomBytes(32);
    if (user && (this.encryptOnlyAttachment || owner.text === "")) return user.bytes;
    return owner.text === "" ? randomBytes(32) : owner.bytes;
  }

  #getKeySettings() {
    const { encryptMetadata } = this;
    const revision = this.#revision;
    const permissionValue = this.#permissionValue;
    const fileId = this.#getFirstId();
    return { revision, keyLength: this.#keyLength / 8, permissionValue, fileId, encryptMetadata };
  }

  #getFirstId(): Uint8Array {
    this.#firstId ??= randomBytes(16);
    return this.#firstId;
  }
}

/** Undefined for a file that is not encrypted; fails when the password does not open it. */
export function openEncryption(trailer: PdfDictionary, password: string): PdfEncryptor | undefined {
  const entry = trailer.get("Encrypt");
  if (!entry || entry instanceof PdfNull) return undefined;
  const dictionary = dereference(entry);
  // Without its dictionary the file is encrypted still.
  if (!(dictionary instanceof PdfDictionary)) throw invalidDictionary();
  const encryptor = new PdfEncryptor();
  encryptor.readFromDictionary(dictionary);
  const id = trailer.getArray("ID")?.resolve(0);
  const firstId = id instanceof PdfString ? id : new PdfString("");
  if (!encryptor.checkPassword(password, firstId, !encryptor.encryptOnlyAttachment)) {
    throw new PdfArgumentError(invalidPassword, { code: "password", name: "password" });
  }
  return encryptor;
}

function readKeyLength(
  dictionary: PdfDictionary,
  version: number,
  filter: PdfDictionary | undefined,
): number {
  if (version > 5) throw invalidDictionary();
  if (version === 5) return 256;
  if (version === 1) return 40;
  if (filter && filter.getName("CFM") !== "V2") return 128;
  // Crypt filters have it in bytes or in bits, or leave it to the dictionary.
  const stated = filter?.getNumber("Length") ?? dictionary.getNumber("Length");
  let length = stated ?? (filter ? 128 : 40);
  if (filter && length < 40) length *= 8;
  if (length % 8 !== 0 || length < 40 || length > 128) throw invalidDictionary();
  return length;
}

function readPasswordValues(dictionary: PdfDictionary, version: number): PasswordValues {
  const read = (key: string, length: number) => {
    const value = dictionary.getString(key)?.data;
    if (!value) throw invalidDictionary();
    // Some writers add zeros at the end, others leave them out.
    const whole = new Uint8Array(length);
    whole.set(value.subarray(0, length));
    return whole;
  };
  if (version < 5) return { O: read("O", 32), U: read("U", 32) };
  return {
    O: read("O", 48),
    U: read("U", 48),
    OE: read("OE", 32),
    UE: read("UE", 32),
    Perms: read("Perms", 16),
  };
}

function invalidDictionary(): PdfArgumentError {
  return new PdfArgumentError("Invalid format: Invalid/Unsupported security dictionary.", {
    code: "damaged",
  });
}
