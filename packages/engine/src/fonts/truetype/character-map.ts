// OpenType: the table "cmap".

import { maxFontMaps } from "../../limits.ts";

/** The characters of the Macintosh Roman codes from 0x80 on. */
const macRoman =
  "ÄÅÇÉÑÖÜáàâäãåçéèêëíìîïñóòôöõúùûü†°¢£§•¶ß®©™´¨≠ÆØ∞±≤≥¥µ∂∑∏π∫ªºΩæø" +
  "¿¡¬√ƒ≈∆«»…\u00a0ÀÃÕŒœ–—“”‘’÷◊ÿŸ⁄€‹›ﬁﬂ‡·‚„‰ÂÊÁËÈÍÎÏÌÓÔ\uf8ffÒÚÛÙıˆ˜¯˘˙˚¸˝˛ˇ";

type GlyphLookup = (code: number) => number;

/**
 * Glyphs by Unicode character, from whichever of the font's maps know it. The maps stay as they are in the font, since
 * a few bytes can claim millions of characters; what was asked for is kept in pages of 256 characters.
 */
export class CharacterMap {
  /** Whether the font has a map of its own symbols instead of letters. */
  readonly isSymbol: boolean;
  readonly #lookups: GlyphLookup[];
  readonly #glyphCount: number;
  readonly #pages: (Uint16Array | undefined)[] = new Array(0x1100);

  constructor(cmap: DataView, glyphCount: number) {
    const records = readRecords(cmap);
    this.isSymbol = records.some((record) => record.kind === "symbol");
    this.#lookups = records.map((record) => lookupByUnicode(record.kind, record.lookup));
    this.#glyphCount = glyphCount;
  }

  /** The glyph of a code point, 0 when the font has none. */
  getGlyph(code: number): number {
    const page = this.#pages[code >> 8] ?? this.#readPage(code >> 8);
    return page[code & 0xff];
  }

  #readPage(index: number): Uint16Array {
    const page = new Uint16Array(256);
    for (let i = 0; i < 256; i++) {
      for (const lookup of this.#lookups) {
        const glyph = lookup((index << 8) | i);
        if (glyph > 0 && glyph < this.#glyphCount) {
          page[i] = glyph;
          break;
        }
      }
    }
    this.#pages[index] = page;
    return page;
  }
}

/** What the codes of a map mean, the preferred kind first. */
const kinds = ["symbol", "windows", "unicode", "macRoman", "codePage"] as const;
type MapKind = (typeof kinds)[number];

interface MapRecord {
  kind: MapKind;
  lookup: GlyphLookup;
}

function readRecords(cmap: DataView): MapRecord[] {
  const records: MapRecord[] = [];
  const count = Math.min(cmap.getUint16(2), maxFontMaps, Math.floor((cmap.byteLength - 4) / 8));
  for (let i = 0; i < count; i++) {
    const position = 4 + 8 * i;
    const kind = getKind(cmap.getUint16(position), cmap.getUint16(position + 2));
    const lookup = kind && readMap(cmap, cmap.getUint32(position + 4));
    if (lookup) {
      records.push({ kind, lookup });
    }
  }
  return records.sort((a, b) => kinds.indexOf(a.kind) - kinds.indexOf(b.kind));
}

function getKind(platform: number, encoding: number): MapKind | undefined {
  switch (platform) {
    case 0:
      return "unicode";
    case 1:
      return encoding === 0 ? "macRoman" : "codePage";
    case 3:
      if (encoding === 0) {
        return "symbol";
      }
      return encoding === 1 || encoding === 10 ? "windows" : "codePage";
    default:
      return undefined;
  }
}

function lookupByUnicode(kind: MapKind, lookup: GlyphLookup): GlyphLookup {
  switch (kind) {
    case "symbol":
      // Symbols stand at 0xF000 to 0xF0FF, and texts name them with or without the high byte.
      return (code) =>
        code < 0x100 || code >> 8 === 0xf0
          ? lookup(0xf000 | (code & 0xff)) || lookup(code & 0xff)
          : lookup(code);
    case "macRoman":
      return (code) => {
        if (code < 0x80 || code >> 8 === 0xf0) {
          return lookup(code & 0xff);
        }
        const index = code > 0xffff ? -1 : macRoman.indexOf(String.fromCharCode(code));
        return index < 0 ? 0 : lookup(0x80 + index);
      };
    case "codePage":
      // All of these agree with Unicode on ASCII, and on nothing else.
      return (code) => (code < 0x80 ? lookup(code) : 0);
    default:
      return lookup;
  }
}

function readMap(cmap: DataView, offset: number): GlyphLookup | undefined {
  if (offset + 16 > cmap.byteLength) {
    return undefined;
  }
  const map = new DataView(cmap.buffer, cmap.byteOffset + offset, cmap.byteLength - offset);
  switch (map.getUint16(0)) {
    case 0:
      return (code) => (code < 256 && 6 + code < map.byteLength ? map.getUint8(6 + code) : 0);
    case 4:
      return readSegments(map);
    case 6: {
      const first = map.getUint16(6);
      const count = map.getUint16(8);
      return (code) =>
        code >= first && code < first + count ? getUint16(map, 10 + 2 * (code - first)) : 0;
    }
    case 12:
      return readGroups(map);
    default:
      return undefined;
  }
}

/** Format 4: parallel arrays of the segments' last codes, first codes, deltas and glyph list offsets. */
function readSegments(map: DataView): GlyphLookup {
  const count = Math.min(map.getUint16(6) >> 1, Math.floor((map.byteLength - 16) / 8));
  const ends = 14;
  const starts = ends + 2 * count + 2;
  const deltas = starts + 2 * count;
  const offsets = deltas + 2 * count;
  return (code) => {
    if (code >= 0xffff) {
      return 0;
    }
    const segment = findFirst(count, (i) => map.getUint16(ends + 2 * i) >= code);
    if (segment === count) {
      return 0;
    }
    const start = map.getUint16(starts + 2 * segment);
    if (code < start) {
      return 0;
    }
    const delta = map.getUint16(deltas + 2 * segment);
    const position = offsets + 2 * segment;
    const offset = map.getUint16(position);
    if (offset === 0) {
      return (code + delta) & 0xffff;
    }
    const glyph = getUint16(map, position + offset + 2 * (code - start));
    return glyph === 0 ? 0 : (glyph + delta) & 0xffff;
  };
}

/** Format 12: groups of first code, last code and first glyph. */
function readGroups(map: DataView): GlyphLookup {
  const count = Math.min(map.getUint32(12), Math.floor((map.byteLength - 16) / 12));
  return (code) => {
    const group = findFirst(count, (i) => map.getUint32(16 + 12 * i + 4) >= code);
    if (group === count) {
      return 0;
    }
    const position = 16 + 12 * group;
    const start = map.getUint32(position);
    return code < start ? 0 : map.getUint32(position + 8) + code - start;
  };
}

/** The first index below `count` that passes the test, which all after it pass too; `count` when none does. */
function findFirst(count: number, test: (index: number) => boolean): number {
  let low = 0;
  let high = count;
  while (low < high) {
    const middle = (low + high) >> 1;
    if (test(middle)) {
      high = middle;
    } else {
      low = middle + 1;
    }
  }
  return low;
}

function getUint16(view: DataView, position: number): number {
  return position + 2 <= view.byteLength ? view.getUint16(position) : 0;
}
