// ISO 32000-2, 7.5.6 and 7.5.8.4: incremental updates and hybrid files.

import { maxOlderSectionBytes } from "../limits.ts";
import { type IPdfPrimitive, PdfNumber } from "../primitives/index.ts";
import { type CrossReferenceSection, trySection } from "./cross-reference-section.ts";
import type { NewestSection } from "./newest-section.ts";
import type { PdfParser } from "./pdf-parser.ts";

/** Adds what older sections tell to the newest one's entries, and says whether nothing is missing. */
export function readOlderSections(
  parser: PdfParser,
  origins: readonly number[],
  newest: NewestSection,
): boolean {
  const visited = new Set([newest.position]);
  let isWhole = newest.section.isWhole;
  const readAt = (offset: IPdfPrimitive | undefined): CrossReferenceSection | undefined => {
    if (!(offset instanceof PdfNumber)) return undefined;
    for (const origin of origins) {
      const position = origin + offset.value;
      if (visited.has(position)) continue;
      const section = trySection(parser, position, newest.entries, origins);
      if (!section) continue;
      isWhole &&= section.isWhole;
      visited.add(position);
      return section;
    }
    isWhole = false;
    return undefined;
  };
  let decodedBytes = 0;
  let section: CrossReferenceSection | undefined = newest.section;
  // What is missing in one may be newer than what those before it have.
  while (section?.isWhole) {
    const { trailer } = section;
    const hybrid = readAt(trailer.get("XRefStm"));
    section = readAt(trailer.get("Prev"));
    decodedBytes += (hybrid?.decodedBytes ?? 0) + (section?.decodedBytes ?? 0);
    // What only the sections before tell of is searched for.
    if (decodedBytes > maxOlderSectionBytes) return false;
  }
  return isWhole;
}
