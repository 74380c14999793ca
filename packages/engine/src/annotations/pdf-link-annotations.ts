// ISO 32000-2, 12.5.6.5: link annotations.

import type { PdfDestination } from "../document/pdf-destination.ts";
import { readTarget } from "../document/read-destination.ts";
import { PdfAnnotation } from "./pdf-annotation.ts";

/** A link to a place in the same document. */
export class PdfDocumentLinkAnnotation extends PdfAnnotation {
  /** Undefined where the link leads nowhere. */
  get destination(): PdfDestination | undefined {
    const document = this.page?.helper.document;
    return document && readTarget(document, this.element);
  }
}

/** A link to an address, with a border that is seen. */
export class PdfUriAnnotation extends PdfAnnotation {
  /** As the file has it, which may be anything; empty without one. */
  get uri(): string {
    return readAddress(this);
  }
}

/** A link to an address that shows no border. */
export class PdfTextWebLink extends PdfAnnotation {
  /** As the file has it, which may be anything; empty without one. */
  get url(): string {
    return readAddress(this);
  }
}

function readAddress({ element }: PdfAnnotation): string {
  return element.getDictionary("A")?.getString("URI")?.value ?? "";
}
