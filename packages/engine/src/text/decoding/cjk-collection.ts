import { decodeText } from "../../bytes.ts";
import { cjkRanges } from "./cjk-ranges.ts";

/** Adobe's collections of glyphs by the /Ordering that names them, each with the Web's name of the encoding in its table. */
const encodings = { Japan1: "shift_jis", GB1: "gbk", CNS1: "big5", Korea1: "euc-kr" } as const;

type Ordering = keyof typeof encodings;

/** Which glyph of a collection is which character, as far as everyday text needs it. */
export interface CjkCollection {
  readonly characters: ReadonlyMap<number, string>;
  readonly glyphs: ReadonlyMap<string, number>;
}

const collections = new Map<string, CjkCollection>();

export function findCjkCollection(ordering: string | undefined): CjkCollection | undefined {
  if (ordering === undefined || !Object.hasOwn(encodings, ordering)) return undefined;
  let collection = collections.get(ordering);
  if (!collection) {
    collection = readCollection(ordering as Ordering);
    collections.set(ordering, collection);
  }
  return collection;
}

/** All collections begin with the letters of ASCII, each as wide as it is; the tables have those of one width. */
export const firstLetter = 0x1f;

const LF = 10;

function readCollection(ordering: Ordering): CjkCollection {
  const places: number[] = [];
  const bytes: number[] = [];
  let glyph = 0;
  for (const [, code, count = "1", first] of cjkRanges[ordering].matchAll(
    /(\w+)(?:\+(\d+))?(?:=(\d+))?/g,
  )) {
    if (first) glyph = Number(first);
    const start = Number.parseInt(code, 16);
    for (let unit = start; unit < start + Number(count); unit++) {
      if (unit > 0xff) bytes.push(unit >> 8);
      bytes.push(unit & 0xff, LF);
      places.push(glyph++);
    }
  }

  const characters = new Map<number, string>();
  const glyphs = new Map<string, number>();
  for (let code = 0x20; code < 0x7f; code++) {
    characters.set(code - firstLetter, String.fromCharCode(code));
  }
  // One call for all: each takes a while.
  const texts = decodeText(Uint8Array.from(bytes), encodings[ordering]).split("\n");
  places.forEach((place, index) => {
    const text = texts[index];
    if (text === "\ufffd") return;
    characters.set(place, text);
    if (!glyphs.has(text)) glyphs.set(text, place);
  });
  return { characters, glyphs };
}
