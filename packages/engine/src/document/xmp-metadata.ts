import type { Document } from "@xmldom/xmldom";
import { type PdfDictionary, PdfStream } from "../primitives/index.ts";
import { parseXml } from "../xml.ts";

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

/** Undefined when the document's catalog leads to no sound XML. */
export function readMetadata(catalog: PdfDictionary): XmpMetadata | undefined {
  const stream = catalog.resolve("Metadata");
  const document = stream instanceof PdfStream ? parseXml(stream.getDecompressedData()) : undefined;
  return document && new XmpMetadata(document);
}
