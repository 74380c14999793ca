// ISO 32000-2, 14.3.2: metadata streams.

import type { Document } from "@xmldom/xmldom";
import { PdfStream } from "../primitives/index.ts";
import { parseXml } from "../xml.ts";
import type { PdfDocument } from "./pdf-document.ts";

/** What a file says about itself in XML. */
export class XmpMetadata {
  readonly document: Document;
  /** The name that each element prefix stands for, by prefix; "" for elements without one. */
  readonly namespaces = new Map<string, string | undefined>();

  constructor(document: Document) {
    this.document = document;
    for (const { prefix, namespaceURI } of Array.from(document.getElementsByTagName("*"))) {
      const key = prefix ?? "";
      if (!this.namespaces.has(key)) this.namespaces.set(key, namespaceURI ?? undefined);
    }
  }
}

/** Undefined for a document that has no metadata, or none that can be read. */
export function readMetadata({ helper }: PdfDocument): XmpMetadata | undefined {
  const stream = helper.catalog.resolve("Metadata");
  const xml = stream instanceof PdfStream ? parseXml(stream.getReadableData()) : undefined;
  return xml && new XmpMetadata(xml);
}
