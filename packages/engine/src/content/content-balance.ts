// ISO 32000-2, 8.4.2: the graphics state stack.

import { latin1Text } from "../bytes.ts";
import { PdfLexer } from "../io/pdf-lexer.ts";
import { maxDecodedBytes, maxNesting, maxPageContentBytes, maxPageOperators } from "../limits.ts";
import { type PdfStream, StreamFacts } from "../primitives/index.ts";
import { ContentReader } from "./content-reader.ts";

/** How content changes the number of saved graphics states, and how far below its start that number falls. */
interface Depth {
  readonly end: number;
  readonly lowest: number;
  /** What closes the values that it leaves open, the innermost first: the next stream does, unless it is damaged. */
  readonly missingEnds: readonly string[];
  /** How many values it closes that were open before. */
  readonly strayEnds: number;
  /** Bytes of the decoded content. */
  readonly size: number;
}

const imageEnd = "\nEI ";

/** Some programs take as many bytes as an inline image should have, whatever stands there. More are not to be in one. */
const longestImage = 4096;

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
  let missingEnds: string[] = [];
  for (const stream of contents) {
    if (size > maxDecodedBytes) break;
    const depth = depths.of(stream);
    size += depth.size;
    lowest = Math.min(lowest, end + depth.lowest);
    end += depth.end;
    const stillMissing = missingEnds.slice(depth.strayEnds);
    missingEnds = [...depth.missingEnds, ...stillMissing].slice(0, maxNesting);
  }
  const repeat = (operator: string, count: number) =>
    `${operator} `.repeat(Math.min(count, maxNesting));
  const filling = missingEnds.includes(imageEnd) ? " ".repeat(longestImage) : "";
  const ends = filling + missingEnds.join("");
  // The line before may end in a comment.
  return [repeat("q", 1 - lowest), `\n${ends}${repeat("Q", 1 + end - lowest)}`];
}

const depths = new StreamFacts(measureDepth);

function measureDepth(stream: PdfStream): Depth {
  const data = stream.getReadableData();
  const reader = new ContentReader(data.subarray(0, maxPageContentBytes));
  let end = 0;
  let lowest = 0;
  let strayEnds = 0;
  let missingEnds: readonly string[] = [];
  for (let count = 0; count < maxPageOperators; count++) {
    const { position } = reader;
    const operator = reader.next();
    if (count === 0) strayEnds = findOpenValues(data.subarray(0, reader.position)).strayEnds;
    if (operator === undefined) {
      missingEnds = findOpenValues(data.subarray(position)).missingEnds;
      break;
    }
    if (operator === "ID" && latin1Text(data, reader.position - 2, reader.position) !== "EI") {
      missingEnds = [imageEnd];
      break;
    }
    if (operator === "q") end++;
    if (operator === "Q") lowest = Math.min(lowest, --end);
  }
  return { end, lowest, missingEnds, strayEnds, size: data.length };
}

function findOpenValues(operands: Uint8Array): Pick<Depth, "missingEnds" | "strayEnds"> {
  const lexer = new PdfLexer(operands);
  const ends: string[] = [];
  let strayEnds = 0;
  const open = (end: string) => {
    if (ends.length < maxNesting) ends.push(end);
  };
  for (let token = lexer.getNextToken(); token !== "eof"; token = lexer.getNextToken()) {
    if (token === "arrayStart") open("]");
    else if (token === "dictionaryStart") open(">>");
    else if (token === "string" && !lexer.isClosed) open(")");
    else if (token === "hexString" && !lexer.isClosed) open(">");
    else if (token === "arrayEnd" || token === "dictionaryEnd") {
      if (ends.pop() === undefined) strayEnds++;
    }
  }
  return { missingEnds: ends.reverse(), strayEnds };
}
