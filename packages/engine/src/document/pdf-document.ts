import { latin1Text } from "../bytes.ts";
import type { PdfCompressionLevel } from "../compression/pdf-compression-level.ts";
import { PdfArgumentError } from "../errors.ts";
import { PdfFallbackFonts } from "../fonts/fallback-fonts.ts";
import { PdfForm } from "../forms/pdf-form.ts";
import { PdfBrushes } from "../graphics/pdf-brush.ts";
import { type FileWriterOptions, writeUpdate, writeWholeFile } from "../io/file-writer.ts";
import { PdfReader } from "../io/pdf-reader.ts";
import { changedObjects, prepareObjects, reachableObjects } from "../io/saved-objects.ts";
import { maxObjectNumber } from "../limits.ts";
import { LoadedDocumentPages } from "../pages/loaded-document-pages.ts";
import { NewDocumentPages } from "../pages/new-document-pages.ts";
import type { PdfDocumentPages } from "../pages/pdf-page-collection.ts";
import { PdfPageSettings } from "../pages/pdf-page-settings.ts";
import { PdfSectionCollection } from "../pages/pdf-section-collection.ts";
import { PdfDictionary, PdfReferenceHolder } from "../primitives/index.ts";
import type { FileCipher } from "../security/file-cipher.ts";
import { createObjectEncryption } from "../security/object-encryption.ts";
import type { PdfSecurity } from "../security/pdf-security.ts";
import { PdfBookmarkBase } from "./pdf-bookmark.ts";
import { PdfDocumentHelper } from "./pdf-document-helper.ts";
import { PdfDocumentInformation } from "./pdf-document-information.ts";
import { PdfFileStructure } from "./pdf-file-structure.ts";

export interface PdfDocumentOptions {
  /** The file to open, read on demand: its bytes must stay as they are. Without it the document is new and empty. */
  readonly inputBytes?: Uint8Array;
  /** The user's or the owner's password of a protected file. */
  readonly password?: string;
}

/** A PDF document: open one from its bytes or start a new one, work on it, and save it any number of times. */
export class PdfDocument {
  /** @internal */
  readonly helper: PdfDocumentHelper;
  readonly fileStructure = new PdfFileStructure();
  /** How hard a save packs what it writes anew. */
  compressionLevel: PdfCompressionLevel = "normal";
  /**
   * How new pages look: A4, upright and with margins of 40 points, unless changed. Changes do nothing in a loaded
   * document: `pages.add` and `pages.insert` take settings.
   */
  readonly pageSettings = new PdfPageSettings();
  /** The groups of pages of a new document. */
  readonly sections = new PdfSectionCollection(this);
  /** None can be taken out: copy the others to a new document. */
  readonly pages: PdfDocumentPages;
  /** What has the letters that the fonts of a text lack. */
  readonly fallbackFonts = new PdfFallbackFonts();
  #bookmarks: PdfBookmarkBase | undefined;
  #form: PdfForm | undefined;
  #information: PdfDocumentInformation | undefined;

  /** Throws a `PdfArgumentError` for a file that doesn't open; its code is "password" if that is wrong or missing. */
  constructor(options: PdfDocumentOptions = {}) {
    this.pageSettings.setMargins(40);
    this.helper = new PdfDocumentHelper(this, options);
    const { catalog, crossTable, isLoadedDocument } = this.helper;
    if (isLoadedDocument) {
      this.fileStructure.readVersion(catalog.getName("Version") ?? readVersion(crossTable.data!));
      this.pages = new LoadedDocumentPages(this);
    } else {
      catalog.addItems("Pages", new PdfReferenceHolder(this.sections));
      this.pages = new NewDocumentPages(this.sections);
    }
  }

  get security(): PdfSecurity {
    return this.helper.security;
  }

  /** The root of the outline; one without items when the file has none. */
  get bookmarks(): PdfBookmarkBase {
    if (!this.#bookmarks) {
      const { catalog, isLoadedDocument } = this.helper;
      this.#bookmarks = new PdfBookmarkBase(this, catalog.getDictionary("Outlines"));
      if (!isLoadedDocument) catalog.addItems("Outlines", new PdfReferenceHolder(this.#bookmarks));
    }
    return this.#bookmarks;
  }

  /** The interactive form; one without fields when the file has none. */
  get form(): PdfForm {
    this.#form ??= new PdfForm(this);
    return this.#form;
  }

  get documentInformation(): PdfDocumentInformation {
    if (!this.#information) {
      const { trailer } = this.helper.crossTable;
      const loaded = trailer.getDictionary("Info");
      this.#information = new PdfDocumentInformation(loaded);
      if (!loaded) trailer.addItems("Info", new PdfReferenceHolder(this.#information));
    }
    return this.#information;
  }

  /** The document as a file: the loaded one with an update appended or a whole new one, as `fileStructure` says. */
  saveSync(): Uint8Array {
    const { documentSavedHandlers, security } = this.helper;
    const { encryptor } = security.helper;
    const update = this.#saveUpdate(false);
    if (!update && encryptor.encryptOnlyAttachment && !encryptor.hasFileKey) {
      throw new PdfArgumentError("User password cannot be empty for encrypt only attachment.");
    }
    const file = update ?? this.#saveWhole();
    for (const handler of documentSavedHandlers) handler(file);
    return file;
  }

  /**
   * What a save appends to the loaded file, for those who have that and spare a large one the copy; undefined where
   * the file is written anew.
   */
  saveAddition(): Uint8Array | undefined {
    return this.helper.documentSavedHandlers.length > 0 ? undefined : this.#saveUpdate(true);
  }

  /** The same as `saveSync`: nothing else runs until it is done. */
  async save(): Promise<Uint8Array> {
    return this.saveSync();
  }

  /** Ends the use of the document: unsaved changes are lost, what was saved or copied stays. */
  dispose(): void {
    this.helper.crossTable.dispose();
    PdfBrushes.dispose();
  }

  #saveUpdate(isAddition: boolean): Uint8Array | undefined {
    const { crossTable, catalog, isLoadedDocument, security } = this.helper;
    if (isLoadedDocument && this.#bookmarks?.element.containsKey("First") === false) {
      catalog.remove("Outlines");
    }
    const isWhole = !this.fileStructure.incrementalUpdate || security.helper.isModified;
    if (!isLoadedDocument || isWhole) return undefined;
    const select = () => changedObjects(crossTable);
    prepareObjects(select, catalog);
    const hasInformation = crossTable.trailer.get("Info") instanceof PdfReferenceHolder;
    if (catalog.changed && hasInformation && !this.documentInformation.element.changed) {
      this.documentInformation.modificationDate = new Date();
    }
    const objects = select();
    if (objects.references.size === 0 && !crossTable.trailer.changed) {
      return isAddition ? new Uint8Array() : crossTable.data!.slice();
    }
    // Nobody would find those with higher numbers.
    if (objects.size > maxObjectNumber) return undefined;
    return writeUpdate(crossTable, objects, this.#writerOptions(crossTable.cipher), isAddition);
  }

  #saveWhole(): Uint8Array {
    const { isLoadedDocument, catalog, security } = this.helper;
    const { encryptor } = security.helper;
    if (!isLoadedDocument && this.pages.count === 0) this.pages.add();
    const trailer = new PdfDictionary();
    trailer.addItems("Root", new PdfReferenceHolder(catalog));
    if (isLoadedDocument || this.#information) {
      trailer.addItems("Info", new PdfReferenceHolder(this.documentInformation));
    }
    if (encryptor.encrypt) {
      const dictionary = encryptor.saveToDictionary(new PdfDictionary());
      trailer.addItems("Encrypt", new PdfReferenceHolder(dictionary));
      trailer.addItems("ID", encryptor.fileID);
    }
    const objects = prepareObjects(() => reachableObjects(trailer), catalog);
    return writeWholeFile(
      trailer,
      objects,
      this.#writerOptions(encryptor.encrypt ? encryptor.cipher : undefined),
    );
  }

  #writerOptions(cipher: FileCipher | undefined): FileWriterOptions {
    return {
      version: this.fileStructure.versionText,
      compressionLevel: this.compressionLevel,
      encryptionOf: cipher && ((reference) => createObjectEncryption(cipher, reference)),
    };
  }
}

/** What a file's header says after "%PDF-". */
function readVersion(data: Uint8Array): string {
  const start = new PdfReader(data).searchForward("%PDF-") + 5;
  return latin1Text(data, start, start + 3);
}
