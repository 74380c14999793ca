// ISO 32000-2, 7.3: objects.

import { latin1Text } from "../bytes.ts";
import { maxNesting } from "../limits.ts";
import {
  type IPdfObjectTable,
  type IPdfPrimitive,
  PdfArray,
  PdfBoolean,
  PdfDictionary,
  PdfName,
  PdfNull,
  PdfNumber,
  PdfReference,
  PdfReferenceHolder,
  PdfStream,
  PdfString,
} from "../primitives/index.ts";
import { characterKind, whiteSpace } from "./characters.ts";
import { PdfLexer, type PdfTokenType } from "./pdf-lexer.ts";
import { startsWith, WordSearch } from "./pdf-reader.ts";

/** What an indirect object begins with: "12 0 obj". */
export interface ObjectHeader {
  readonly objectNumber: number;
  readonly generation: number;
}

export interface IndirectObject extends ObjectHeader {
  readonly value: IPdfPrimitive;
}

/** Looks up a stream's /Length that is an indirect object. */
export type LengthLookup = (objectNumber: number) => number | undefined;

/** How many entries arrays and dictionaries may still get, below 0 once some were lost; parsers can share it. */
export interface EntryRoom {
  entries: number;
}

/** Names recur in every object and every file; each slot holds the last one that fell into it. */
const names: (PdfName | undefined)[] = new Array(1024);
const longestSharedName = 64;

/** Bytes between the data of a stream and the keyword behind them: one line end as a rule. */
const longestGap = 24;

/** Bytes in which an object's header ends: an offset into a long run of spaces leads to none. */
const maxHeaderLength = 64;

/**
 * Makes values of the tokens of a file or of a decoded object stream. Junk inside an object is skipped: one odd entry
 * must not cost the rest of a document.
 */
export class PdfParser {
  readonly lexer: PdfLexer;
  readonly #table: IPdfObjectTable;
  readonly #findLength: LengthLookup;
  readonly #streamEnds: WordSearch;
  readonly #objectEnds: WordSearch;
  readonly #room: EntryRoom;

  /** Arrays and dictionaries lose the entries that there is no room for. */
  constructor(
    data: Uint8Array,
    table: IPdfObjectTable,
    findLength: LengthLookup = () => undefined,
    room: EntryRoom = { entries: Number.POSITIVE_INFINITY },
  ) {
    this.lexer = new PdfLexer(data);
    this.#streamEnds = new WordSearch(data, "endstream");
    this.#objectEnds = new WordSearch(data, "endobj");
    this.#table = table;
    this.#findLength = findLength;
    this.#room = room;
  }

  /** The header at an offset, if one stands there; reading goes on behind it. */
  readHeader(offset: number): ObjectHeader | undefined {
    const { data } = this.lexer;
    if (!(offset >= 0 && offset < data.length)) return undefined;
    const lexer = new PdfLexer(data.subarray(offset, offset + maxHeaderLength));
    if (lexer.getNextToken() !== "number") return undefined;
    const objectNumber = lexer.number;
    if (lexer.getNextToken() !== "number") return undefined;
    const generation = lexer.number;
    if (lexer.getNextToken() !== "objectStart") return undefined;
    this.lexer.position = offset + lexer.position;
    return { objectNumber, generation };
  }

  /** The indirect object at an offset; undefined when no object begins there. */
  parseOffset(offset: number): IndirectObject | undefined {
    const header = this.readHeader(offset);
    if (!header) return undefined;
    const { lexer } = this;
    const token = lexer.getNextToken();
    if (token === "eof") return undefined;
    // Whoever holds an indirect object tells it from others by identity: no shared name here.
    const value =
      token === "name"
        ? PdfName.fromSource(this.#nameText())
        : (this.#parseValue(token, 0) ?? new PdfNull());
    if (value instanceof PdfDictionary) {
      if (lexer.getNextToken() === "streamStart") {
        return { ...header, value: PdfStream.fromSource(value, this.#readStreamData(value)) };
      }
      lexer.unread();
    }
    return { ...header, value };
  }

  /** The direct value that comes next; undefined when the next token begins none. */
  simple(): IPdfPrimitive | undefined {
    return this.#parseValue(this.lexer.getNextToken(), 0);
  }

  #parseValue(token: PdfTokenType, depth: number): IPdfPrimitive | undefined {
    const { lexer } = this;
    switch (token) {
      case "number":
        return this.#numberOrReference();
      case "real":
        return new PdfNumber(lexer.number);
      case "name":
        return this.#sharedName();
      case "string":
        return PdfString.fromBytes(lexer.string, false);
      case "hexString":
        return PdfString.fromBytes(lexer.string, true);
      case "boolean":
        return new PdfBoolean(lexer.data[lexer.tokenStart] === 0x74);
      case "nullType":
        return new PdfNull();
      case "arrayStart":
        return depth < maxNesting ? this.#parseArray(depth + 1) : this.#skipContainer();
      case "dictionaryStart":
        return depth < maxNesting ? this.#parseDictionary(depth + 1) : this.#skipContainer();
      default:
        return undefined;
    }
  }

  #numberOrReference(): IPdfPrimitive {
    const { lexer } = this;
    const { number } = lexer;
    const generation = lexer.takeReference();
    if (generation < 0) return new PdfNumber(number);
    this.#table.noteReference?.(number);
    return PdfReferenceHolder.fromReference(new PdfReference(number, generation), this.#table);
  }

  #parseArray(depth: number): PdfArray {
    const { lexer } = this;
    const array = new PdfArray();
    for (;;) {
      const token = lexer.getNextToken();
      if (token === "arrayEnd") return array;
      if (token === "dictionaryEnd" || endsObject(token)) {
        lexer.unread();
        return array;
      }
      const value = this.#parseValue(token, depth);
      if (value && this.#room.entries-- > 0) array.elements.push(value);
    }
  }

  #parseDictionary(depth: number): PdfDictionary {
    const { lexer } = this;
    const dictionary = new PdfDictionary();
    let hasStrayString = false;
    for (;;) {
      let token = lexer.getNextToken();
      if (!hasStrayString && (token === "string" || token === "hexString")) {
        // No key begins so: a stray "(" must not swallow the entries behind it.
        hasStrayString = true;
        lexer.position = lexer.tokenStart + 1;
        continue;
      }
      if (token === "name") {
        const key = this.#sharedName();
        token = lexer.getNextToken();
        const value = this.#parseValue(token, depth);
        if (value && this.#room.entries-- > 0) dictionary.addSource(key, value);
      }
      if (token === "dictionaryEnd") return dictionary;
      if (endsObject(token)) {
        lexer.unread();
        return dictionary;
      }
    }
  }

  /** What is nested too deeply counts as absent. */
  #skipContainer(): undefined {
    const { lexer } = this;
    for (let open = 1; open > 0; ) {
      const token = lexer.getNextToken();
      if (token === "arrayStart" || token === "dictionaryStart") open++;
      else if (token === "arrayEnd" || token === "dictionaryEnd") open--;
      else if (endsObject(token)) {
        lexer.unread();
        return;
      }
    }
  }

  #nameText(): string {
    const { data, tokenStart, position } = this.lexer;
    return latin1Text(data, tokenStart + 1, position);
  }

  #sharedName(): PdfName {
    const { data, tokenStart, position } = this.lexer;
    const length = position - tokenStart - 1;
    if (length > longestSharedName) return PdfName.fromSource(this.#nameText());
    let hash = length;
    for (let at = tokenStart + 1; at < position; at++) hash = (hash * 31 + data[at]) | 0;
    const slot = hash & (names.length - 1);
    const known = names[slot];
    if (known?.written.length === length && startsWith(data, known.written, tokenStart + 1)) {
      return known;
    }
    const name = PdfName.fromSource(this.#nameText());
    names[slot] = name;
    return name;
  }

  /** Reads on behind "stream". /Length holds when the stream does end there. */
  #readStreamData(dictionary: PdfDictionary): Uint8Array {
    const { lexer } = this;
    const { data } = lexer;
    lexer.skipNewLine();
    const start = lexer.position;
    const length = this.#statedLength(dictionary);
    let end = start + length;
    if (!(length >= 0 && isStreamEnd(data, end))) {
      const words = [this.#streamEnds.next(start), this.#objectEnds.next(start)];
      const found = words.filter((word) => word >= 0);
      if (found.length > 0) end = Math.min(...found);
      else if (!(length >= 0 && end <= data.length)) end = data.length;
    }
    lexer.position = end;
    return data.subarray(start, end);
  }

  #statedLength(dictionary: PdfDictionary): number {
    const length = dictionary.get("Length");
    if (length instanceof PdfNumber) return length.intValue;
    if (!(length instanceof PdfReferenceHolder)) return -1;
    const { position } = this.lexer;
    const found = this.#findLength(length.reference!.objNum);
    this.lexer.position = position;
    return found ?? -1;
  }
}

function isStreamEnd(data: Uint8Array, end: number): boolean {
  let isBlank = true;
  // A length that is a little too great leads into the keyword.
  for (let at = end - "endstream".length + 1; at < end + longestGap; at++) {
    if (startsWith(data, "endstream", at)) return at >= end && isBlank;
    if (at < end) continue;
    // Whatever stands before the object's end is the stream's last keyword, misspelt.
    if (startsWith(data, "endobj", at)) return true;
    isBlank &&= characterKind[data[at]] === whiteSpace;
  }
  return false;
}

/** What no object contains: the end of an object that was not closed. */
function endsObject(token: PdfTokenType): boolean {
  switch (token) {
    case "eof":
    case "objectEnd":
    case "objectStart":
    case "startXRef":
    case "streamEnd":
    case "streamStart":
    case "trailer":
    case "xRef":
      return true;
    default:
      return false;
  }
}
