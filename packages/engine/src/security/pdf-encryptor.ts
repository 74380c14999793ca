import { md5 } from "@noble/hashes/legacy.js";
import { PdfArgumentError } from "../errors.ts";
import { PdfArray, PdfDictionary, PdfString } from "../primitives/index.ts";
import { randomBytes } from "../random.ts";
import { aesDecrypt, aesEncrypt } from "./aes-padding.ts";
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
  type PdfPermissionsFlags,
  toPermissionBits,
} from "./pdf-permissions.ts";
import { rc4 } from "./rc4.ts";
import { createPermissionCheck, unwrapFileKey, wrapFileKey } from "./sha2-keys.ts";

/** The key length in bits and the /V and /R that a document with changed settings gets. */
const algorithms = {
  rc4x40Bit: { keyLength: 40, version: 1, revision: 2, method: "V2" },
  rc4x128Bit: { keyLength: 128, version: 2, revision: 3, method: "V2" },
  aesx128Bit: { keyLength: 128, version: 4, revision: 4, method: "AESV2" },
  aesx256Bit: { keyLength: 256, version: 5, revision: 5, method: "AESV3" },
  aesx256BitRevision6: { keyLength: 256, version: 5, revision: 6, method: "AESV3" },
};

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

const invalidPassword = "Cannot open an encrypted document. The password is invalid.";

/** The one entry of /CF that we write. */
export const cryptFilterName = "StdCF";

/** The standard security handler of one document: its settings, its keys and its ciphers. */
export class PdfEncryptor {
  // These are not #private so that clone() can copy them in one go. None is changed in place.
  private algorithm = defaultAlgorithm;
  private keyLength = algorithms[defaultAlgorithm].keyLength;
  private version = algorithms[defaultAlgorithm].version;
  private revision = algorithms[defaultAlgorithm].revision;
  private permissionFlags: readonly PdfPermissionsFlags[] = ["none"];
  private permissionValue = 192;
  /** Unknown in an AES-256 file whose owner opened it with another password. */
  private user: Password | undefined = emptyPassword;
  private owner = emptyPassword;
  private firstId: Uint8Array | undefined;
  private values: PasswordValues | undefined;
  private fileKey: Uint8Array | undefined;
  /** Whether the values and the key are those of the present settings. */
  private isDerived = false;
  private isOn = true;
  private hasPlainMetadata = false;
  private hasPlainStrings = false;
  private isForAttachments = false;

  get userPassword(): string {
    return this.user?.text ?? "";
  }

  set userPassword(text: string) {
    if (text === this.user?.text) return;
    this.user = toPassword(text);
    // Attachments alone are protected by this password or not at all.
    if (text === "") this.isForAttachments = false;
    this.renewSettings();
  }

  get ownerPassword(): string {
    return this.owner.text;
  }

  set ownerPassword(text: string) {
    if (text === this.owner.text) return;
    this.owner = toPassword(text);
    this.renewSettings();
  }

  get permissions(): readonly PdfPermissionsFlags[] {
    return this.permissionFlags;
  }

  set permissions(flags: readonly PdfPermissionsFlags[]) {
    this.renewSettings();
    this.permissionFlags = [...flags];
    const value = (toPermissionBits(flags) | ~0xf3f) & ~3;
    this.permissionValue = this.revision > 2 ? value & 0xfff : value;
  }

  get encryptMetadata(): boolean {
    return !this.hasPlainMetadata;
  }

  set encryptMetadata(value: boolean) {
    this.hasPlainMetadata = !value;
    this.isDerived = false;
  }

  /** Strings stay in clear, and so do all streams but the embedded files. */
  get encryptOnlyAttachment(): boolean {
    return this.isForAttachments;
  }

  set encryptOnlyAttachment(value: boolean) {
    this.isForAttachments = value;
    this.isDerived = false;
  }

  get encryptStrings(): boolean {
    return !this.hasPlainStrings && !this.isForAttachments;
  }

  get encryptionOptions(): PdfEncryptionOptions {
    if (this.isForAttachments) return "encryptOnlyAttachments";
    return this.hasPlainMetadata ? "encryptAllContentsExceptMetadata" : "encryptAllContents";
  }

  /**
   * Whether a whole file is written encrypted: it has a password or grants something. The setter is
   * a switch that turns encryption off whatever the settings are.
   */
  get encrypt(): boolean {
    const isProtected =
      this.permissionFlags.join() !== "none" || this.user?.text !== "" || this.owner.text !== "";
    return this.isOn && isProtected;
  }

  set encrypt(value: boolean) {
    this.isOn = value;
  }

  /** Whether the key is known, which in a file that was read takes one of its passwords. */
  get hasFileKey(): boolean {
    return this.fileKey !== undefined;
  }

  /** The trailer's /ID. */
  get fileID(): PdfArray {
    return new PdfArray([
      PdfString.fromBytes(this.getFirstId()),
      PdfString.fromBytes(this.getFirstId()),
    ]);
  }

  /** A copy that keeps its keys when the passwords here change. */
  clone(): PdfEncryptor {
    return Object.assign(new PdfEncryptor(), this);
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
    this.version = dictionary.getInt("V");
    this.revision = dictionary.getInt("R");
    if (this.version === 4 && this.revision !== 4) {
      throw new PdfArgumentError(
        "Invalid Format: V and R entries of the Encryption dictionary does not match.",
        { code: "damaged" },
      );
    }
    this.permissionValue = dictionary.getInt("P");
    this.permissionFlags = fromPermissionBits(this.permissionValue);
    const method = this.version < 4 ? "V2" : this.readCryptFilter(dictionary);
    this.keyLength = readKeyLength(dictionary, this.version, method);
    if (this.version === 5) {
      this.algorithm = this.revision === 6 ? "aesx256BitRevision6" : "aesx256Bit";
    } else if (method !== "V2") {
      this.algorithm = "aesx128Bit";
    } else {
      this.algorithm = this.keyLength === 40 ? "rc4x40Bit" : "rc4x128Bit";
    }
    this.hasPlainMetadata = this.version >= 4 && dictionary.getBoolean("EncryptMetadata") === false;
    this.values = readPasswordValues(dictionary, this.version);
    this.fileKey = undefined;
    this.isDerived = true;
  }

  /** Sets what is encrypted and gives the method. */
  private readCryptFilter(dictionary: PdfDictionary): string {
    const streams = dictionary.getName("StmF");
    const filters = dictionary.getDictionary("CF");
    const filter =
      (streams && filters?.getDictionary(streams)) || filters?.getDictionary(cryptFilterName);
    const method = filter?.getName("CFM");
    if (!filter || !method) throw invalidDictionary();
    this.hasPlainStrings = dictionary.getName("StrF") === "Identity";
    this.isForAttachments =
      filter.getName("AuthEvent") === "EFOpen" && (streams ?? "Identity") === "Identity";
    return method;
  }

  /** Writes the entries of the encryption dictionary and returns it. */
  saveToDictionary(dictionary: PdfDictionary): PdfDictionary {
    const { method } = algorithms[this.algorithm];
    if (this.isForAttachments && method === "V2") {
      throw new PdfArgumentError(
        "Encrypt only attachment is supported in AES algorithm with 128, 256 and 256Revision6 encryptions only.",
        { value: this.algorithm },
      );
    }
    this.derive();
    for (const key of ["CF", "StmF", "StrF", "EFF", "EncryptMetadata", "OE", "UE", "Perms"]) {
      dictionary.remove(key);
    }
    dictionary.setName("Filter", "Standard");
    dictionary.setNumber("P", this.permissionValue);
    for (const [key, value] of Object.entries(this.values!)) {
      dictionary.addItems(key, PdfString.fromBytes(value));
    }
    dictionary.setNumber("Length", this.keyLength);
    dictionary.setNumber("R", this.revision);
    dictionary.setNumber("V", this.version);
    if (this.version >= 4) {
      dictionary.setName("StmF", this.isForAttachments ? "Identity" : cryptFilterName);
      dictionary.setName("StrF", this.encryptStrings ? cryptFilterName : "Identity");
      if (this.isForAttachments) dictionary.setName("EFF", cryptFilterName);
      if (this.hasPlainMetadata) dictionary.setBoolean("EncryptMetadata", false);
      dictionary.addItems("CF", this.createCryptFilters(method));
    }
    dictionary.encrypt = false;
    dictionary.archive = false;
    return dictionary;
  }

  private createCryptFilters(method: string): PdfDictionary {
    const filter = new PdfDictionary();
    if (this.isForAttachments) filter.setName("Type", "CryptFilter");
    filter.setName("CFM", method);
    filter.setName("AuthEvent", this.isForAttachments ? "EFOpen" : "DocOpen");
    filter.setNumber("Length", this.keyLength / 8);
    const filters = new PdfDictionary();
    filters.addItems(cryptFilterName, filter);
    return filters;
  }

  /**
   * Tries a password as the owner's and as the user's. Without `isStrict` a wrong one passes too, but
   * gives no key.
   */
  checkPassword(password: string, firstId: PdfString, isStrict: boolean): boolean {
    const previousId = this.firstId;
    this.firstId = firstId.data;
    this.fileKey = undefined;
    for (const form of passwordForms(password, this.revision)) {
      if (this.version === 5 ? this.tryUnwrapping(form) : this.tryDeriving(form)) return true;
    }
    if (!isStrict) return true;
    this.firstId = previousId;
    return false;
  }

  /** Revisions 2 to 4: the file key is made from the user password, which the owner's decrypts. */
  private tryDeriving(password: Password): boolean {
    const { O, U } = this.values!;
    const settings = this.getKeySettings();
    const recovered = recoverUserPassword(password.bytes, O, settings);
    for (const padded of [recovered, padPassword(password.bytes)]) {
      const fileKey = deriveFileKey(padded, O, settings);
      if (!isUserValue(U, fileKey, settings)) continue;
      this.fileKey = fileKey;
      this.user = padded === recovered ? unpadPassword(padded) : password;
      if (padded === recovered) this.owner = password;
      return true;
    }
    return false;
  }

  /** Revisions 5 and 6: the file key is random and encrypted with either password. */
  private tryUnwrapping(password: Password): boolean {
    const { O, OE, U, UE } = this.values!;
    const ownerEntry = { check: O, wrappedKey: OE! };
    const userEntry = { check: U, wrappedKey: UE! };
    const ownerKey = unwrapFileKey(ownerEntry, password.bytes, this.revision, U);
    const userKey = unwrapFileKey(userEntry, password.bytes, this.revision);
    this.fileKey = ownerKey ?? userKey;
    if (ownerKey) this.owner = password;
    if (this.fileKey) this.user = userKey && password;
    return this.fileKey !== undefined;
  }

  /** The bytes of one string or stream, encrypted or decrypted for the object that holds it. */
  encryptData(
    objectNumber: number,
    generation: number,
    data: Uint8Array,
    isEncryption: boolean,
  ): Uint8Array {
    this.derive();
    const fileKey = this.fileKey;
    if (!fileKey) throw new PdfArgumentError(invalidPassword, { code: "password" });
    const isRc4 = algorithms[this.algorithm].method === "V2";
    const key =
      this.version === 5 ? fileKey : createObjectKey(fileKey, objectNumber, generation, isRc4);
    if (isRc4) return rc4(data, key);
    if (isEncryption) return aesEncrypt(data, key);
    const decrypted = aesDecrypt(data, key);
    const hasPadding = decrypted.length < data.length - 16;
    // Some writers encrypt attachments with the file key itself.
    return this.isForAttachments && !hasPadding ? aesDecrypt(data, fileKey) : decrypted;
  }

  /** After a change nothing of a file's own version is kept but its algorithm. */
  private renewSettings(): void {
    const { keyLength, version, revision } = algorithms[this.algorithm];
    this.keyLength = keyLength;
    this.version = version;
    this.revision = revision;
    this.hasPlainStrings = false;
    // Earlier versions cannot say that their metadata are in clear.
    if (version < 4) this.hasPlainMetadata = false;
    this.isDerived = false;
  }

  private derive(): void {
    if (this.isDerived) return;
    if (this.version === 5) this.deriveWrappedKeys();
    else this.deriveFromPasswords();
    this.isDerived = true;
  }

  private deriveFromPasswords(): void {
    const settings = this.getKeySettings();
    const user = this.user!;
    const O = createOwnerValue(this.getOwnerBytes(), user.bytes, settings);
    this.fileKey = deriveFileKey(padPassword(user.bytes), O, settings);
    this.values = { O, U: createUserValue(this.fileKey, settings) };
  }

  private deriveWrappedKeys(): void {
    const { user, revision } = this;
    // An unknown user password goes on opening the file if its entry and the key stay.
    if (user) this.fileKey = randomBytes(32);
    const fileKey = this.fileKey!;
    const userEntry = user
      ? wrapFileKey(fileKey, user.bytes, revision)
      : { check: this.values!.U, wrappedKey: this.values!.UE! };
    const ownerEntry = wrapFileKey(fileKey, this.getOwnerBytes(), revision, userEntry.check);
    this.values = {
      O: ownerEntry.check,
      U: userEntry.check,
      OE: ownerEntry.wrappedKey,
      UE: userEntry.wrappedKey,
      Perms: createPermissionCheck(fileKey, this.permissionValue, this.encryptMetadata),
    };
  }

  /** A document without an owner password of its own has the user's for it, or none if that is unknown. */
  private getOwnerBytes(): Uint8Array {
    const { user, owner } = this;
    if (user && (this.isForAttachments || owner.text === "")) return user.bytes;
    return owner.text === "" ? randomBytes(32) : owner.bytes;
  }

  private getKeySettings() {
    const { revision, permissionValue, encryptMetadata } = this;
    const fileId = this.getFirstId();
    return { revision, keyLength: this.keyLength / 8, permissionValue, fileId, encryptMetadata };
  }

  private getFirstId(): Uint8Array {
    this.firstId ??= randomBytes(16);
    return this.firstId;
  }
}

/** Undefined for a file that is not encrypted; fails when the password does not open it. */
export function openEncryption(trailer: PdfDictionary, password: string): PdfEncryptor | undefined {
  const dictionary = trailer.getDictionary("Encrypt");
  if (!dictionary) return undefined;
  const encryptor = new PdfEncryptor();
  encryptor.readFromDictionary(dictionary);
  const id = trailer.getArray("ID")?.resolve(0);
  const firstId = id instanceof PdfString ? id : new PdfString("");
  if (!encryptor.checkPassword(password, firstId, !encryptor.encryptOnlyAttachment)) {
    throw new PdfArgumentError(invalidPassword, { code: "password", name: "password" });
  }
  return encryptor;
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

function readKeyLength(dictionary: PdfDictionary, version: number, method: string): number {
  if (version === 1) return 40;
  if (version === 5) return 256;
  if (version === 4 && method !== "V2") return 128;
  const length = dictionary.getNumber("Length") ?? (version === 4 ? 128 : 40);
  if (version > 5 || length % 8 !== 0 || length < 40 || length > 128) throw invalidDictionary();
  return length;
}

function readPasswordValues(dictionary: PdfDictionary, version: number): PasswordValues {
  const read = (key: string, length: number) => {
    const value = dictionary.getString(key)?.data;
    // Some writers fill the values up with zeros.
    if (!value || value.length < length) throw invalidDictionary();
    return value.subarray(0, length);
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
