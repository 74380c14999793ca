import { PdfArgumentError } from "../errors.ts";
import { PdfCrossTable } from "../io/pdf-cross-table.ts";
import { maxCopiedResources } from "../limits.ts";
import {
  type IPdfPrimitive,
  type PdfArray,
  PdfDictionary,
  PdfReference,
  PdfReferenceHolder,
} from "../primitives/index.ts";
import { openEncryption } from "../security/pdf-encryptor.ts";
import { type PdfSecurity, PdfSecurityHelper } from "../security/pdf-security.ts";
import { EntryBudget } from "./entry-budget.ts";
import { findNamedDestination } from "./named-destinations.ts";
import { PdfCatalog } from "./pdf-catalog.ts";
import type { PdfDocument, PdfDocumentOptions } from "./pdf-document.ts";

/** Called with the bytes of a file that was just written; they may be changed in place. */
export type DocumentSavedHandler = (file: Uint8Array) => void;

/** What the rest of the engine needs of a document beyond its public face. */
export class PdfDocumentHelper {
  readonly crossTable: PdfCrossTable;
  readonly catalog: PdfCatalog;
  readonly security: PdfSecurity;
  /** Whether the document was read from bytes. */
  readonly isLoadedDocument: boolean;
  /** Whether the file it was read from is encrypted. */
  readonly isEncrypted: boolean;
  readonly documentSavedHandlers: DocumentSavedHandler[] = [];
  #copiedResources = 0;
  /** For annotations and fields. */
  readonly entryBudget: EntryBudget;

  constructor(document: PdfDocument, { inputBytes, password = "" }: PdfDocumentOptions) {
    this.isLoadedDocument = inputBytes !== undefined;
    this.entryBudget = new EntryBudget(inputBytes?.length ?? Number.POSITIVE_INFINITY);
    this.crossTable = new PdfCrossTable(document, inputBytes);
    const encryptor = openEncryption(this.crossTable.trailer, password);
    // Reading goes on with the file's own keys when the document gets other passwords.
    this.crossTable.cipher = encryptor?.cipher;
    this.isEncrypted = encryptor !== undefined;
    this.security = PdfSecurityHelper.getSecurity(encryptor);
    this.catalog = inputBytes ? openCatalog(this.crossTable) : new PdfCatalog();
    const { trailer } = this.crossTable;
    if (trailer.getDictionary("Root") !== this.catalog) {
      trailer.addItems("Root", new PdfReferenceHolder(this.catalog));
    }
  }

  /** Called before a page that is drawn on gets a copy of the names that it shares with others. */
  noteResources(resources: PdfDictionary): void {
    for (const [kind] of resources.entries()) {
      this.#copiedResources += resources.getDictionary(kind)?.count ?? 0;
    }
    if (this.#copiedResources > maxCopiedResources) {
      throw new PdfArgumentError("The pages share too many resources.", { code: "damaged" });
    }
  }

  /** The destination that a name or a string stands for. */
  getNamedDestination(name: IPdfPrimitive): PdfArray | undefined {
    return findNamedDestination(this.catalog, name);
  }
}

function openCatalog(crossTable: PdfCrossTable): PdfCatalog {
  const stated = crossTable.documentCatalog;
  const source = stated?.getDictionary("Pages") ? stated : (findCatalog(crossTable) ?? stated);
  if (!source?.containsKey("Pages") && !source?.containsKey("Type")) {
    throw new PdfArgumentError("Cannot find the PDF catalog information", { code: "damaged" });
  }
  const catalog = PdfCatalog.fromSource(source);
  crossTable.objects.replace(source, catalog);
  return catalog;
}

/** For a file whose trailer leads to something else, or to a catalog whose pages are not where they should be. */
function findCatalog(crossTable: PdfCrossTable): PdfDictionary | undefined {
  const file = crossTable.file!;
  file.distrustSections();
  for (const objectNumber of file.objectNumbers()) {
    const object = crossTable.getObject(new PdfReference(objectNumber, 0));
    const isCatalog = object instanceof PdfDictionary && object.getName("Type") === "Catalog";
    if (isCatalog && object.getDictionary("Pages")) return object;
  }
  return undefined;
}
