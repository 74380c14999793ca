import type { Document } from "@xmldom/xmldom";
import type { PdfStream } from "../primitives/index.ts";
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

  /** Undefined when the stream holds no sound XML. */
  static read(stream: PdfStream): XmpMetadata | undefined {
    const document = parseXml(stream.getDecompressedData());
    return document && new XmpMetadata(document);
  }
}
