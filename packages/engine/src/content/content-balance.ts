import { characterKind, regularCharacter, whiteSpace } from "../io/characters.ts";
import { PdfLexer } from "../io/pdf-lexer.ts";
import { startsWith } from "../io/pdf-reader.ts";
import { maxNesting } from "../limits.ts";
import { type PdfStream, StreamFacts } from "../primitives/index.ts";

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
  const content = stream.getDecompressedData();
  const lexer = new PdfLexer(content);
  let end = 0;
  let lowest = 0;
  for (let token = lexer.getNextToken(); token !== "eof"; token = lexer.getNextToken()) {
    if (token !== "unknown") continue;
    const { tokenStart, position } = lexer;
    const length = position - tokenStart;
    if (length === 1 && content[tokenStart] === 0x71) end++;
    if (length === 1 && content[tokenStart] === 0x51) lowest = Math.min(lowest, --end);
    if (length === 2 && startsWith(content, "ID", tokenStart)) {
      lexer.position = findImageEnd(content, position);
    }
  }
  return { end, lowest };
}

/** Behind the "EI" that ends the data of an inline image. */
function findImageEnd(content: Uint8Array, from: number): number {
  for (let at = content.indexOf(0x45, from); at >= 0; at = content.indexOf(0x45, at + 1)) {
    const isWord =
      characterKind[content[at - 1]] === whiteSpace &&
      (at + 2 >= content.length || characterKind[content[at + 2]] !== regularCharacter);
    if (isWord && content[at + 1] === 0x49) return at + 2;
  }
  return content.length;
}
