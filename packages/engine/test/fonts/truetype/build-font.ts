/** Assembles small TrueType fonts of boxes, 1000 units to the em, for the tests. */

export interface FontParts {
  /**
   * A glyph's place is its number, and 0 is the one for missing characters. With a short loca
   * table, lengths must be even, as offsets are stored halved.
   */
  glyphs?: Uint8Array[];
  /** In font units; further glyphs have the last width. */
  widths?: number[];
  /**
   * The map is a finished subtable, as byteMap, segmentMap, trimmedMap and groupMap make them.
   */
  cmaps?: { platform: number; encoding: number; map: Uint8Array }[];
  macStyle?: number;
  isLocaShort?: boolean;
  /** Tables that replace the made ones; undefined leaves a table out. */
  tables?: Record<string, Uint8Array | undefined>;
  version?: string;
  /** Bytes between the directory and the first table. */
  gap?: number;
}

/** Big-endian 16-bit words. */
export function words(...values: number[]): Uint8Array {
  // Only the low 16 bits are kept, so -1 becomes ff ff. Callers write a 32-bit number as two
  // values, value >>> 16 and value.
  return Uint8Array.from(values.flatMap((value) => [(value >> 8) & 0xff, value & 0xff]));
}

export function box(left: number, bottom: number, right: number, top: number): Uint8Array {
  // One contour, the bounds, 3 as the index of its last point, and no instructions.
  const header = words(1, left, bottom, right, top, 3, 0);
  // Only the on-curve bit is set, so each coordinate follows as a full 16-bit step from the point
  // before.
  const onCurve = [1, 1, 1, 1];
  // box(100, 0, 400, 700) gives the steps 100, 0, 300, 0 and 0, 700, 0, -700, that is, the corners
  // (100, 0), (100, 700), (400, 700) and (400, 0).
  const xs = words(left, 0, right - left, 0);
  const ys = words(bottom, top - bottom, 0, bottom - top);
  return Uint8Array.from([...header, ...onCurve, ...xs, ...ys]);
}

/** A glyph made of others, each moved by its offset. */
export function composite(...parts: { glyph: number; x?: number; y?: number }[]): Uint8Array {
  // The flags 0x03 say that the offsets are 16-bit distances, and 0x20 that another part follows,
  // so the last part must lack it.
  const components = parts.map(({ glyph, x = 0, y = 0 }, index) =>
    words(index < parts.length - 1 ? 0x23 : 0x03, glyph, x, y),
  );
  // A contour count of -1 marks a composite glyph. The bounds are fixed and not worked out from
  // the parts.
  return join([words(-1, 0, 0, 1000, 1000), ...components]);
}

/** Format 0. */
export function byteMap(glyphs: Record<number, number>): Uint8Array {
  // The length of 262 is a header of 6 bytes and one byte for each of 256 codes.
  const map = join([words(0, 262, 0), new Uint8Array(256)]);
  for (const [code, glyph] of Object.entries(glyphs)) {
    map[6 + Number(code)] = glyph;
  }
  return map;
}

/** Format 4, a segment for each code. */
export function segmentMap(glyphs: Record<number, number>): Uint8Array {
  // Segments must be sorted by code, which Object.keys does for whole numbers. The format also
  // demands a last segment for 0xffff.
  const codes = [...Object.keys(glyphs).map(Number), 0xffff];
  // A reader adds the delta to the code, modulo 65536: code 65 with glyph 2 gets -63. For 0xffff
  // the delta wraps to 1, which leads to glyph 0.
  const deltas = codes.map((code) => (glyphs[code] ?? 0) - code);
  const length = 16 + 8 * codes.length;
  const header = words(4, length, 0, 2 * codes.length, 0, 0, 0);
  const offsets = new Uint8Array(2 * codes.length);
  // The order is end codes, a padding word, start codes, deltas and range offsets. Range offsets
  // of zero tell readers to use the deltas.
  return join([header, words(...codes, 0), words(...codes), words(...deltas), offsets]);
}

/** Format 6. */
export function trimmedMap(first: number, glyphs: number[]): Uint8Array {
  return words(6, 10 + 2 * glyphs.length, 0, first, glyphs.length, ...glyphs);
}

/** Format 12; the groups are first code, last code and first glyph. */
export function groupMap(...groups: [number, number, number][]): Uint8Array {
  const longs = [16 + 12 * groups.length, 0, groups.length, ...groups.flat()];
  return join([words(12, 0), words(...longs.flatMap((value) => [value >>> 16, value]))]);
}

export function buildFont({
  glyphs = [box(0, 0, 500, 700), new Uint8Array(), box(100, 0, 400, 700)],
  widths = [500, 250, 600],
  cmaps = [{ platform: 3, encoding: 1, map: segmentMap({ 32: 1, 65: 2 }) }],
  macStyle = 0,
  isLocaShort = true,
  tables = {},
  version = "\0\x01\0\0",
  gap = 0,
}: FontParts = {}): Uint8Array {
  // Has one entry more than there are glyphs, so that the last one has an end. An empty glyph
  // repeats an offset: the default glyphs of 34, 0 and 34 bytes give 0, 34, 34, 68.
  const offsets = [0];
  for (const glyph of glyphs) {
    offsets.push(offsets[offsets.length - 1] + glyph.length);
  }
  const header = words(1, 0, 1, 0, 0, 0, 0x5f0f, 0x3cf5, 0, 1000, 0, 0, 0, 0, 0, 0, 0, 0);
  const made: Record<string, Uint8Array | undefined> = {
    "OS/2": createOs2(),
    cmap: createCmap(cmaps),
    glyf: join(glyphs),
    head: join([header, words(0, -200, 1000, 900, macStyle, 8, 2, isLocaShort ? 0 : 1, 0)]),
    hhea: words(1, 0, 900, -200, 50, 1000, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, widths.length),
    hmtx: words(...widths.flatMap((width) => [width, 0])),
    loca: isLocaShort
      ? words(...offsets.map((offset) => offset / 2))
      : words(...offsets.flatMap((offset) => [offset >>> 16, offset])),
    maxp: words(1, 0, glyphs.length, 64, 8, 64, 8, 2, 0, 0, 0, 0, 0, 0, 8, 8),
    name: createNames(),
    post: words(3, 0, -12, 0x8000, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0),
    ...tables,
  };
  // The caller's tables were spread last and so replace the made ones. Those given as undefined
  // are dropped here, before the directory is counted.
  return assemble(
    Object.entries(made).filter((entry): entry is [string, Uint8Array] => !!entry[1]),
    version,
    gap,
  );
}

function createOs2(): Uint8Array {
  const os2 = new Uint8Array(96);
  os2.set(words(2), 0);
  // Byte 68 begins the typographic ascender, descender and line gap, and byte 88 holds the height
  // of capitals.
  os2.set(words(800, -200, 90), 68);
  os2.set(words(710), 88);
  return os2;
}

function createCmap(cmaps: NonNullable<FontParts["cmaps"]>): Uint8Array {
  // Offsets count from the start of the cmap table, behind its 4-byte header and 8 bytes for each
  // record.
  let offset = 4 + 8 * cmaps.length;
  const records = cmaps.map(({ platform, encoding, map }) => {
    const record = words(platform, encoding, 0, offset);
    offset += map.length;
    return record;
  });
  // Room behind the last map, as other tables give it in real fonts.
  return join([words(0, cmaps.length), ...records, ...cmaps.map(({ map }) => map), words(0, 0, 0)]);
}

function createNames(): Uint8Array {
  const family = "Test Boxes";
  const postScript = "Test(Boxes)";
  const text = [...family, ...postScript].map((character) => character.charCodeAt(0));
  // The text begins behind a 6-byte header and two records of 12 bytes. Lengths and offsets are in
  // bytes, two for each character.
  const start = 6 + 2 * 12;
  return join([
    words(0, 2, start),
    words(3, 1, 0x409, 1, 2 * family.length, 0),
    words(3, 1, 0x409, 6, 2 * postScript.length, 2 * family.length),
    words(...text),
  ]);
}

function assemble(tables: [string, Uint8Array][], version: string, gap: number): Uint8Array {
  const latin1 = (text: string) => Uint8Array.from(text, (character) => character.charCodeAt(0));
  // Tables begin behind the 12-byte header, 16 bytes for each directory entry and the gap.
  let offset = 12 + 16 * tables.length + gap;
  const records = tables.map(([tag, data]) => {
    const record = join([
      latin1(tag),
      words(0, 0, offset >>> 16, offset, data.length >>> 16, data.length),
    ]);
    // Rounds up to a multiple of four, 34 to 36, and must agree with the padding below, or later
    // offsets would be wrong. The record keeps the length without padding.
    offset += (data.length + 3) & ~3;
    return record;
  });
  const padded = tables.map(([, data]) => join([data, new Uint8Array(-data.length & 3)]));
  const directory = [latin1(version), words(tables.length, 0, 0, 0), ...records];
  return join([...directory, new Uint8Array(gap), ...padded]);
}

function join(parts: Uint8Array[]): Uint8Array {
  return Uint8Array.from(parts.flatMap((part) => [...part]));
}
