import { DOMParser, type Document, onErrorStopParsing } from "@xmldom/xmldom";
import { utf8Text } from "./bytes.ts";
import { maxXmlBytes, maxXmlNamespaces, maxXmlTags } from "./limits.ts";

/** Undefined for what is no sound XML, or too much of it. */
export function parseXml(data: Uint8Array): Document | undefined {
  const text = data.length <= maxXmlBytes ? utf8Text(data) : undefined;
  // Entities declared there could grow without end, and no document that the engine reads has a use for them.
  if (!text || text.includes("<!DOCTYPE")) return undefined;
  // Each tag takes as much memory as a page of text, and each element inside of another all of its namespaces.
  if (countOf(text, "<") > maxXmlTags || countOf(text, "xmlns") > maxXmlNamespaces) {
    return undefined;
  }
  try {
    return new DOMParser({ onError: onErrorStopParsing }).parseFromString(text.trim(), "text/xml");
  } catch {
    return undefined;
  }
}

function countOf(text: string, part: string): number {
  return text.split(part).length - 1;
}
