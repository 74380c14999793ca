import { maxNesting } from "../limits.ts";
import { type PdfStream, StreamFacts } from "../primitives/index.ts";
import { ContentReader } from "./content-reader.ts";

/** How content changes the number of saved graphics states, and how far below its start that number falls. */
interface Depth {
  readonly end: number;
  readonly lowest: number;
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
  for (const stream of contents) {
    const depth = depths.of(stream);
    lowest = Math.min(lowest, end + depth.lowest);
    end += depth.end;
  }
  const repeat = (operator: string, count: number) =>
    `${operator} `.repeat(Math.min(count, maxNesting));
  return [repeat("q", 1 - lowest), repeat("Q", 1 + end - lowest)];
}

const depths = new StreamFacts(measureDepth);

function measureDepth(stream: PdfStream): Depth {
  const reader = new ContentReader(stream.getReadableData());
  let end = 0;
  let lowest = 0;
  for (let operator = reader.next(); operator !== undefined; operator = reader.next()) {
    if (operator === "q") end++;
    if (operator === "Q") lowest = Math.min(lowest, --end);
  }
  return { end, lowest };
}
