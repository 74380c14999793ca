// ISO 32000-2, 8.4.2: the graphics state stack.

import { maxDecodedBytes, maxNesting, maxPageContentBytes, maxPageOperators } from "../limits.ts";
import { type PdfStream, StreamFacts } from "../primitives/index.ts";
import { ContentReader } from "./content-reader.ts";

/** How content changes the number of saved graphics states, and how far below its start that number falls. */
interface Depth {
  readonly end: number;
  readonly lowest: number;
  /** Bytes of the decoded content. */
  readonly size: number;
}

/**
 * The operators before and after a page's content with which it leaves the graphics state as it found it, also where it
 * saves and restores it unevenly.
 */
export function enclosingOperators(
  contents: readonly PdfStream[],
): [before: string, after: string] {
  let end = 0;
  let lowest = 0;
  let size = 0;
  for (const stream of contents) {
    if (size > maxDecodedBytes) break;
    const depth = depths.of(stream);
    size += depth.size;
    lowest = Math.min(lowest, end + depth.lowest);
    end += depth.end;
  }
  const repeat = (operator: string, count: number) =>
    `${operator} `.repeat(Math.min(count, maxNesting));
  return [repeat("q", 1 - lowest), repeat("Q", 1 + end - lowest)];
}

const depths = new StreamFacts(measureDepth);

function measureDepth(stream: PdfStream): Depth {
  const data = stream.getReadableData();
  const reader = new ContentReader(data.subarray(0, maxPageContentBytes));
  let end = 0;
  let lowest = 0;
  for (let count = 0; count < maxPageOperators; count++) {
    const operator = reader.next();
    if (operator === undefined) break;
    if (operator === "q") end++;
    if (operator === "Q") lowest = Math.min(lowest, --end);
  }
  return { end, lowest, size: data.length };
}
