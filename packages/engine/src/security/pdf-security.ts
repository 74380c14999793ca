import { PdfArgumentError } from "../errors.ts";
import { invalidPassword } from "./file-cipher.ts";
import { type PdfEncryptionOptions, PdfEncryptor } from "./pdf-encryptor.ts";
import { PdfPermissions } from "./pdf-permissions.ts";

/** What the rest of the engine needs of a document's security. */
export class PdfSecurityHelper {
  readonly encryptor: PdfEncryptor;
  /** Set once a password was given: the next save writes the whole file anew. */
  isModified = false;

  constructor(encryptor: PdfEncryptor) {
    this.encryptor = encryptor;
  }

  /** The security of a new document, or of one that was read with the given encryptor. */
  static getSecurity(encryptor = new PdfEncryptor()): PdfSecurity {
    return new PdfSecurity(encryptor);
  }
}

/** The passwords and permissions of a document. */
export class PdfSecurity {
  /** @internal */
  readonly helper: PdfSecurityHelper;
  /** What the owner lets others do. An unprotected document also says "none", but forbids nothing. */
  readonly permissions: PdfPermissions;

  /** @internal */
  constructor(encryptor: PdfEncryptor) {
    this.helper = new PdfSecurityHelper(encryptor);
    this.permissions = new PdfPermissions(() => encryptor.permissions);
  }

  /**
   * The password that opens the document; empty when there is none, or only the owner's is known. `lock` protects
   * better: what is set here may encrypt weakly, and allow nothing.
   */
  get userPassword(): string {
    return this.helper.encryptor.userPassword;
  }

  set userPassword(password: string) {
    this.helper.encryptor.userPassword = password;
    this.#applyPassword();
  }

  /** The password that also lifts the permissions' limits. */
  set ownerPassword(password: string) {
    this.helper.encryptor.ownerPassword = password;
    this.#applyPassword();
  }

  /**
   * Protects the document with the strongest encryption that there is for it. Whoever knows the password may then do
   * everything; what a file's owner has forbidden stays forbidden, unless the owner's password opened it.
   */
  lock(password: string): void {
    const { encryptor } = this.helper;
    // What can't be read would be lost.
    if (encryptor.encryptOnlyAttachment && !encryptor.hasFileKey) {
      throw new PdfArgumentError(invalidPassword, { code: "password", name: "password" });
    }
    encryptor.lock(password);
    this.#applyPassword();
  }

  /**
   * Takes the protection off. Unless the password that opened the document is its owner's, what it
   * forbids stays forbidden, and it only opens without a password from now on.
   */
  unlock(): void {
    const { encryptor } = this.helper;
    if (encryptor.isUnlimited) {
      this.removeProtection();
    } else {
      encryptor.removeUserPassword();
      this.#applyPassword();
    }
  }

  /** Has the document written in clear, whatever its permissions are: for a copy that nobody keeps. */
  removeProtection(): void {
    const { encryptor } = this.helper;
    encryptor.encrypt = false;
    // A file without protection needn't be written anew.
    this.helper.isModified ||= encryptor.hasFileKey;
  }

  get encryptionOptions(): PdfEncryptionOptions {
    return this.helper.encryptor.encryptionOptions;
  }

  #applyPassword(): void {
    this.helper.encryptor.encrypt = true;
    this.helper.isModified = true;
  }
}
