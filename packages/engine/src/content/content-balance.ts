// ISO 32000-2, 8.4.2: the graphics state stack.

import { PdfLexer } from "../io/pdf-lexer.ts";
import { maxDecodedBytes, maxNesting, maxPageContentBytes, maxPageOperators } from "../limits.ts";
import { type PdfStream, StreamFacts } from "../primitives/index.ts";
import { ContentReader } from "./content-reader.ts";

/** How content changes the number of saved graphics states, and how far below its start that number falls. */
interface Depth {
  readonly end: number;
  readonly lowest: number;
  /** What closes the values that damaged content breaks off in. */
  readonly missingEnds: string;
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
  let missingEnds = "";
  for (const stream of contents) {
    if (size > maxDecodedBytes) break;
    const depth = depths.of(stream);
    size += depth.size;
    lowest = Math.min(lowest, end + depth.lowest);
    end += depth.end;
    missingEnds = depth.missingEnds + missingEnds;
  }
  const repeat = (operator: string, count: number) =>
    `${operator} `.repeat(Math.min(count, maxNesting));
  // The line before may end in a comment.
  return [repeat("q", 1 - lowest), `\n${missingEnds}${repeat("Q", 1 + end - lowest)}`];
}

const depths = new StreamFacts(measureDepth);

function measureDepth(stream: PdfStream): Depth {
  const data = stream.getReadableData();
  const reader = new ContentReader(data.subarray(0, maxPageContentBytes));
  let end = 0;
  let lowest = 0;
  let missingEnds = "";
  for (let count = 0; count < maxPageOperators; count++) {
    const { position } = reader;
    const operator = reader.next();
    if (operator === undefined) {
      missingEnds = findMissingEnds(data.subarray(position));
      break;
    }
    if (operator === "q") end++;
    if (operator === "Q") lowest = Math.min(lowest, --end);
  }
  return { end, lowest, missingEnds, size: data.length };
}

function findMissingEnds(operands: Uint8Array): string {
  const lexer = new PdfLexer(operands);
  const ends: string[] = [];
  for (let token = lexer.getNextToken(); token !== "eof"; token = lexer.getNextToken()) {
    if (token === "arrayStart") ends.push("]");
    else if (token === "dictionaryStart") ends.push(">>");
    else if (token === "arrayEnd" || token === "dictionaryEnd") ends.pop();
    else if (token === "string" && !lexer.isClosed) ends.push(")");
    else if (token === "hexString" && !lexer.isClosed) ends.push(">");
  }
  return ends.reverse().join("");
}
