import { DOMParser, type Document, onErrorStopParsing } from "@xmldom/xmldom";
import { utf8Text } from "../bytes.ts";
import { maxMetadataBytes } from "../limits.ts";
import type { PdfStream } from "../primitives/index.ts";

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
    const data = stream.getDecompressedData();
    const text = data.length <= maxMetadataBytes ? utf8Text(data) : undefined;
    // Entities declared there could grow without end, and XMP has no use for them.
    if (!text || text.includes("<!DOCTYPE")) return undefined;
    try {
      const parser = new DOMParser({ onError: onErrorStopParsing });
      return new XmpMetadata(parser.parseFromString(text.trim(), "text/xml"));
    } catch {
      return undefined;
    }
  }
}
