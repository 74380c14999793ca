// Technical Note #5176, 12 and 13: encodings and charsets of the Compact Font Format.

import { latin1Text } from "../../bytes.ts";
import { standardCharacters } from "./glyph-list.ts";
import { glyphText } from "./glyph-text.ts";

/** The characters of the names that every font in the Compact Font Format knows by number, from 1 on. */
const standardNames = Array.from(
  ` ${standardCharacters.replaceAll(" ", "")}${"¹¬µ™Ð½±Þ¼÷¦°þ¾²®−ð×³©ÁÂÄÀÅÃÇÉÊËÈÍÎÏÌÑÓÔÖÒÕŠÚÛÜÙÝŸŽáâäàåãçéêëèíîïìñóôöòõšúûüùýÿž"}`,
);

const ligatures = ["ff", "ffi", "ffl"];
const firstLigature = 266;

/** All names that are known by number, those of small capitals and the like included. */
const standardNameCount = 391;

/** The operators of a font's dictionary that lead to its tables. */
const charsetOperator = 15;
const encodingOperator = 16;
const glyphsOperator = 17;

/** The text that a font program in the Compact Font Format has for its codes; it throws if the program is cut short. */
export function readCffEncoding(data: Uint8Array): Map<number, string> {
  const texts = new Map<number, string>();
  const view = new DataView(data.buffer, data.byteOffset, data.byteLength);
  const fonts = readIndex(view, readIndex(view, view.getUint8(2)).end);
  const names = readIndex(view, fonts.end);
  const entries = readDictionary(view, ...fonts.item(0));
  const encoding = entries.get(encodingOperator) ?? 0;
  // The first two are Adobe's own.
  if (encoding < 2) return texts;

  const textOf = (name: number) => {
    if (name < standardNameCount) return standardNames[name - 1] ?? ligatures[name - firstLigature];
    const [start, end] = names.item(name - standardNameCount);
    return glyphText(latin1Text(data, start, end));
  };
  const glyphCount = readIndex(view, entries.get(glyphsOperator) ?? 0).count;
  const charset = readCharset(view, entries.get(charsetOperator) ?? 0, glyphCount);
  for (const [code, name] of readCodes(view, encoding, charset)) {
    const text = textOf(name);
    if (text !== undefined) texts.set(code, text);
  }
  return texts;
}

interface Index {
  readonly count: number;
  readonly end: number;
  /** Where an item begins and ends. */
  item(index: number): [start: number, end: number];
}

function readIndex(view: DataView, at: number): Index {
  const count = view.getUint16(at);
  if (count === 0) return { count, end: at + 2, item: () => [0, 0] };
  const size = view.getUint8(at + 2);
  const base = at + 2 + (count + 1) * size;
  const offset = (index: number) => {
    let value = 0;
    for (let byte = 0; byte < size; byte++) {
      value = value * 256 + view.getUint8(at + 3 + index * size + byte);
    }
    return base + value;
  };
  return { count, end: offset(count), item: (index) => [offset(index), offset(index + 1)] };
}

/** The last operand of each operator; those of two bytes and real numbers are of no use here. */
function readDictionary(view: DataView, start: number, end: number): Map<number, number> {
  const entries = new Map<number, number>();
  let operand = 0;
  for (let at = start; at < end; ) {
    const byte = view.getUint8(at++);
    if (byte === 12) {
      at++;
    } else if (byte < 22) {
      entries.set(byte, operand);
    } else if (byte === 28) {
      operand = view.getInt16(at);
      at += 2;
    } else if (byte === 29) {
      operand = view.getInt32(at);
      at += 4;
    } else if (byte === 30) {
      while ((view.getUint8(at++) & 15) !== 15);
    } else if (byte < 247) {
      operand = byte - 139;
    } else {
      const next = view.getUint8(at++);
      operand = byte < 251 ? (byte - 247) * 256 + next + 108 : (251 - byte) * 256 - next - 108;
    }
  }
  return entries;
}

/** The names, by number, of all glyphs but the first. */
function readCharset(view: DataView, offset: number, glyphCount: number): number[] {
  const names: number[] = [];
  // The first three are Adobe's own; the usual one has the names in their order.
  if (offset < 3) return Array.from({ length: glyphCount }, (_, index) => index + 1);
  const format = view.getUint8(offset);
  for (let at = offset + 1; names.length < glyphCount - 1; ) {
    const first = view.getUint16(at);
    at += 2;
    let left = 0;
    if (format === 1) left = view.getUint8(at++);
    if (format === 2) {
      left = view.getUint16(at);
      at += 2;
    }
    for (let index = 0; index <= left; index++) names.push(first + index);
  }
  return names;
}

/** The codes of all glyphs but the first, each with the number of the glyph's name; then further codes for some. */
function readCodes(view: DataView, offset: number, charset: readonly number[]) {
  const codes: [code: number, name: number][] = [];
  const format = view.getUint8(offset);
  const isRanges = (format & 0x7f) === 1;
  const count = view.getUint8(offset + 1);
  let at = offset + 2;
  for (let index = 0; index < count; index++) {
    const first = view.getUint8(at++);
    const left = isRanges ? view.getUint8(at++) : 0;
    for (let code = first; code <= first + left; code++) codes.push([code, charset[codes.length]]);
  }
  if (format > 0x7f) {
    for (let left = view.getUint8(at++); left > 0; left--, at += 3) {
      codes.push([view.getUint8(at), view.getUint16(at + 1)]);
    }
  }
  return codes;
}
