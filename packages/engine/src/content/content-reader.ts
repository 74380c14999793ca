// ISO 32000-2, 7.8.2: content streams.

import { bigEndianNumber, latin1Bytes, latin1Text } from "../bytes.ts";
import { characterKind, regularCharacter } from "../io/characters.ts";
import type { PdfTokenType } from "../io/pdf-lexer.ts";
import { PdfParser } from "../io/pdf-parser.ts";
import { maxNesting, maxOperands, maxPageGlyphs } from "../limits.ts";
import { type IPdfObjectTable, type IPdfPrimitive, PdfNull } from "../primitives/index.ts";

/** What stands before an operator. Numbers and strings, of which a page has thousands, come as they are. */
export type ContentOperand = number | Uint8Array | readonly ContentOperand[] | IPdfPrimitive;

/** Content refers to other objects by their names in the resources only. */
const noObjects: IPdfObjectTable = { getObject: () => undefined, copyOf: () => new PdfNull() };

/** Cuts the content of a page, form or pattern into operators. Whatever makes no sense in it is skipped. */
export class ContentReader {
  /** What stands before the last operator; the next one overwrites it. */
  readonly operands: ContentOperand[] = [];
  readonly #parser: PdfParser;
  /** How many entries the arrays among them have, those of inner arrays included. */
  #arrayEntries = 0;

  constructor(content: Uint8Array) {
    this.#parser = new PdfParser(content, noObjects, undefined, { entries: maxPageGlyphs });
  }

  /** Where the last operator ends. */
  get position(): number {
    return this.#parser.lexer.position;
  }

  /** The next operator; undefined at the end. With "ID" all of an inline image is passed. */
  next(): string | undefined {
    const { operands } = this;
    const { lexer } = this.#parser;
    const { data } = lexer;
    operands.length = 0;
    this.#arrayEntries = 0;
    for (let token = lexer.getNextToken(); token !== "eof"; token = lexer.getNextToken()) {
      const operand = this.#readOperand(token, 0);
      if (operand !== undefined) {
        this.#add(operand);
        continue;
      }
      const end = lexer.position;
      let start = lexer.tokenStart;
      while (start < end && !isOperatorStart(data[start])) start++;
      if (start === end) continue;
      lexer.tokenStart = start;
      lexer.position = wordEnd(data, start);
      const word = operatorText(data, start, lexer.position);
      if (word === "true" || word === "false" || word === "null") {
        this.#add(this.#readValue());
        continue;
      }
      if (word === "ID") lexer.position = findImageEnd(data, lexer.position);
      return word;
    }
    return undefined;
  }

  #add(operand: ContentOperand): void {
    if (this.operands.length === maxOperands) this.operands.length = 0;
    this.operands.push(operand);
  }

  /** The operand that a token begins, inside of so many arrays; undefined for a word or a stray end. */
  #readOperand(token: PdfTokenType, depth: number): ContentOperand | undefined {
    const { lexer } = this.#parser;
    switch (token) {
      case "number":
      case "real":
        return lexer.number;
      case "string":
      case "hexString":
        return lexer.string;
      case "arrayStart":
        return depth < maxNesting ? this.#readArray(depth + 1) : undefined;
      case "name":
      case "dictionaryStart":
        return this.#readValue();
      default:
        return undefined;
    }
  }

  /** The value that the last token begins. */
  #readValue(): IPdfPrimitive {
    this.#parser.lexer.unread();
    return this.#parser.simple() ?? new PdfNull();
  }

  #readArray(depth: number): readonly ContentOperand[] {
    const { lexer } = this.#parser;
    const items: ContentOperand[] = [];
    for (;;) {
      const token = lexer.getNextToken();
      if (token === "arrayEnd" || token === "eof") return items;
      const item = this.#readOperand(token, depth);
      if (item !== undefined && this.#arrayEntries++ < maxPageGlyphs) items.push(item);
    }
  }
}

/** Letters, and the quotes that show text. */
function isOperatorStart(code: number): boolean {
  const letter = code | 0x20;
  return (letter >= 0x61 && letter <= 0x7a) || code === 0x27 || code === 0x22;
}

function wordEnd(data: Uint8Array, start: number): number {
  let end = start + 1;
  while (end < data.length && characterKind[data[end]] === regularCharacter) end++;
  return end;
}

const operators = new Map<number, string>();
for (const operator of (
  "b B b* B* BDC BI BMC BT BX c cm CS cs d d0 d1 Do DP EI EMC ET EX f F f* G g gs h i ID j J K k l m M " +
  "MP n q Q re RG rg ri s S SC sc SCN scn sh T* Tc Td TD Tf Tj TJ TL Tm Tr Ts Tw Tz v w W W* y ' \""
).split(" ")) {
  operators.set(bigEndianNumber(latin1Bytes(operator)), operator);
}

/** The same few operators come all the time: no new text is made for them. */
function operatorText(data: Uint8Array, start: number, end: number): string {
  const known = end - start <= 3 ? operators.get(bigEndianNumber(data, start, end)) : undefined;
  return known ?? latin1Text(data, start, end);
}

/** White space and what can follow an image: an operator of few letters, or an operand. Picture data seldom look so. */
const afterImage = /^[\0\t\n\f\r ]+(?:$|[-+.\d/([<%]|['"A-Za-z][A-Za-z01*]{0,2}(?:[\0\s/([<%]|$))/;

/** Behind the "EI" that ends the data of an inline image. */
function findImageEnd(content: Uint8Array, from: number): number {
  for (let at = content.indexOf(0x45, from); at >= 0; at = content.indexOf(0x45, at + 1)) {
    if (content[at + 1] !== 0x49) continue;
    const end = at + 2;
    if (end === content.length || afterImage.test(latin1Text(content, end, end + 16))) return end;
  }
  return content.length;
}
