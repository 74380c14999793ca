// ISO 32000-2, 7.6.4: the standard security handler.

import { PdfArgumentError } from "../errors.ts";
import { dereference, PdfArray, PdfDictionary, PdfNull, PdfString } from "../primitives/index.ts";
import { randomBytes } from "../random.ts";
import {
  allParts,
  type EncryptionSettings,
  hasOnlyAttachments,
  invalidDictionary,
  newSettings,
  type PasswordValues,
  readPasswordValues,
  readSettings,
  renewSettings,
  writeEncryption,
} from "./encryption-dictionary.ts";
import { FileCipher, invalidPassword } from "./file-cipher.ts";
import { createMd5Keys, type Md5KeySettings, openWithMd5 } from "./md5-keys.ts";
import {
  emptyPassword,
  type FileKeys,
  type Password,
  passwordForms,
  toPassword,
} from "./passwords.ts";
import {
  fromPermissionBits,
  isEverything,
  type PdfPermissionsFlags,
  toPermissionBits,
} from "./pdf-permissions.ts";
import { createSha2Keys, openWithSha2, replaceOwner } from "./sha2-keys.ts";

export type PdfEncryptionOptions =
  "encryptAllContents" | "encryptAllContentsExceptMetadata" | "encryptOnlyAttachments";

/** As /P: all bits but the lowest two, which stand for nothing. */
const everything = ~3;

/** The protection of one document: its passwords, its settings and its keys. */
export class PdfEncryptor {
  #settings = newSettings;
  /** Unknown in an AES-256 file whose owner opened it with another password. */
  #user: Password | undefined = emptyPassword;
  #owner = emptyPassword;
  #isOwner = true;
  /** Nobody knows the owner password, so that the permissions hold for everybody. */
  #isOwnerless = false;
  #knownFileId: Uint8Array | undefined;
  #values: PasswordValues | undefined;
  #fileKey: Uint8Array | undefined;
  /** Whether the values and the key are those of the present settings. */
  #isDerived = false;
  #isOn = true;

  get userPassword(): string {
    return this.#user?.text ?? "";
  }

  set userPassword(text: string) {
    if (text === this.#user?.text) return;
    // Attachments alone are protected by this password or not at all.
    if (text === "") this.encryptOnlyAttachment = false;
    this.#change();
    this.#user = toPassword(text, this.#settings.revision);
  }

  set ownerPassword(text: string) {
    if (text === this.#owner.text) return;
    this.#change();
    this.#owner = toPassword(text, this.#settings.revision);
  }

  /** Whether whoever opened the file may do anything with it. */
  get isUnlimited(): boolean {
    return this.#isOwner || (this.hasFileKey && isEverything(this.permissions));
  }

  /** Lets a file open without a password, but with the limits that its unknown owner has set. */
  removeUserPassword(): void {
    this.#isOwnerless = true;
    this.userPassword = "";
  }

  /** Whoever knows the password may do everything, but for what an unknown owner has forbidden. */
  lock(password: string): void {
    this.#isOwnerless = !this.isUnlimited;
    const permissionValue = this.#isOwnerless ? this.#settings.permissionValue : everything;
    this.#change({ algorithm: "aesx256BitRevision6", parts: allParts, permissionValue });
    // Some programs prepare what is typed as the standard says, others don't. They find it as the owner's or the user's.
    const forms = passwordForms(password, this.#settings.revision);
    this.#user = forms[0];
    // Of invisible signs alone nothing would be left, and the file would open without a password.
    this.#owner = forms.findLast(({ bytes }) => bytes.length > 0) ?? emptyPassword;
  }

  get permissions(): readonly PdfPermissionsFlags[] {
    return fromPermissionBits(this.#settings.permissionValue);
  }

  set permissions(flags: readonly PdfPermissionsFlags[]) {
    this.#change();
    const value = (toPermissionBits(flags) | ~0xf3f) & ~3;
    this.#change({ permissionValue: this.#settings.revision > 2 ? value & 0xfff : value });
  }

  /** Strings stay in clear, and so do all streams but the embedded files. */
  get encryptOnlyAttachment(): boolean {
    return hasOnlyAttachments(this.#settings.parts);
  }

  set encryptOnlyAttachment(value: boolean) {
    const parts = { ...this.#settings.parts, strings: !value, streams: !value, attachments: true };
    this.#change({ parts });
  }

  get encryptionOptions(): PdfEncryptionOptions {
    if (this.encryptOnlyAttachment) return "encryptOnlyAttachments";
    const { metadata } = this.#settings.parts;
    return metadata ? "encryptAllContents" : "encryptAllContentsExceptMetadata";
  }

  /**
   * Whether a whole file is written encrypted: it has a password or grants something. The setter is
   * a switch that turns encryption off whatever the settings are.
   */
  get encrypt(): boolean {
    const hasPassword = this.#user?.text !== "" || this.#owner.text !== "" || this.#isOwnerless;
    return this.#isOn && (hasPassword || this.permissions[0] !== "none");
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
    return new PdfArray([PdfString.fromBytes(this.#fileId), PdfString.fromBytes(this.#fileId)]);
  }

  /** What encrypts with the present keys, also when the passwords change later. */
  get cipher(): FileCipher {
    this.#derive();
    return new FileCipher(this.#settings, this.#fileKey);
  }

  /** Takes over a file's encryption dictionary; the key comes with {@link checkPassword}. */
  readFromDictionary(dictionary: PdfDictionary): void {
    this.#settings = readSettings(dictionary);
    this.#values = readPasswordValues(dictionary, this.#settings.version);
    this.#isOwner = false;
    this.#isDerived = true;
  }

  /** Writes the entries of the encryption dictionary and returns it. */
  saveToDictionary(dictionary: PdfDictionary): PdfDictionary {
    this.#derive();
    writeEncryption(dictionary, this.#settings, this.#values!);
    return dictionary;
  }

  /**
   * Tries a password as the owner's and as the user's. Without `isStrict` a wrong one passes too, but
   * gives no key.
   */
  checkPassword(password: string, firstId: PdfString, isStrict: boolean): boolean {
    this.#knownFileId = firstId.data;
    const open = this.#settings.version === 5 ? openWithSha2 : openWithMd5;
    for (const form of passwordForms(password, this.#settings.revision)) {
      const opened = open(form, this.#values!, this.#keySettings);
      if (!opened) continue;
      this.#fileKey = opened.fileKey;
      this.#isOwner = opened.isOwner;
      this.#user = opened.user;
      if (opened.isOwner) this.#owner = form;
      return true;
    }
    return !isStrict;
  }

  #change(changes: Partial<EncryptionSettings> = {}): void {
    this.#settings = renewSettings({ ...this.#settings, ...changes });
    this.#isDerived = false;
  }

  #derive(): void {
    if (this.#isDerived) return;
    const { fileKey, values } = this.#createKeys();
    this.#fileKey = fileKey;
    this.#values = values;
    this.#isDerived = true;
  }

  #createKeys(): FileKeys {
    const user = this.#user;
    const settings = this.#keySettings;
    if (!user) {
      const present = { fileKey: this.#fileKey!, values: this.#values! };
      return replaceOwner(present, this.#getOwnerBytes(), settings);
    }
    const create = settings.version === 5 ? createSha2Keys : createMd5Keys;
    return create(user.bytes, this.#getOwnerBytes(), settings);
  }

  /** A document without an owner password of its own has the user's for it, or none if that is unknown. */
  #getOwnerBytes(): Uint8Array {
    const user = this.#user;
    const owner = this.#owner;
    if (this.#isOwnerless) return randomBytes(32);
    if (user && (this.encryptOnlyAttachment || owner.text === "")) return user.bytes;
    return owner.text === "" ? randomBytes(32) : owner.bytes;
  }

  /** Made when it is needed: random bytes would slow down the opening of every file. */
  get #fileId(): Uint8Array {
    this.#knownFileId ??= randomBytes(16);
    return this.#knownFileId;
  }

  get #keySettings(): Md5KeySettings {
    return { ...this.#settings, fileId: this.#fileId };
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
