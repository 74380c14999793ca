// OpenType: the tables "glyf" and "loca".

import type { TtfReader } from "./ttf-reader.ts";

/** What a PDF needs of a font, in the order in which the tables have to be listed. */
const tableNames = ["cvt ", "fpgm", "glyf", "head", "hhea", "hmtx", "loca", "maxp", "prep"];

/** The font with the outlines of the used glyphs only. Glyphs keep their numbers. */
export function createSubsetFontProgram(font: TtfReader, usedGlyphs: Iterable<number>): Uint8Array {
  const { glyf, loca } = createGlyphTables(font, collectOutlines(font, usedGlyphs));
  const tables = tableNames.flatMap((tag) => {
    const table =
      tag === "glyf"
        ? { data: glyf, checksum: getChecksum(glyf) }
        : tag === "loca"
          ? { data: loca, checksum: getChecksum(loca) }
          : font.getTable(tag);
    return table ? [{ tag, ...table }] : [];
  });

  let offset = 12 + 16 * tables.length;
  const size = tables.reduce((sum, table) => sum + getPaddedLength(table.data), offset);
  const program = new Uint8Array(size);
  const view = new DataView(program.buffer);
  const entrySelector = 31 - Math.clz32(tables.length);
  view.setUint32(0, 0x10000);
  view.setUint16(4, tables.length);
  view.setUint16(6, 16 << entrySelector);
  view.setUint16(8, entrySelector);
  view.setUint16(10, 16 * tables.length - (16 << entrySelector));
  tables.forEach(({ tag, data, checksum }, index) => {
    const record = 12 + 16 * index;
    for (let i = 0; i < 4; i++) {
      program[record + i] = tag.charCodeAt(i);
    }
    view.setUint32(record + 4, checksum);
    view.setUint32(record + 8, offset);
    view.setUint32(record + 12, data.length);
    program.set(data, offset);
    offset += getPaddedLength(data);
  });
  return program;
}

/** The outlines of glyph 0, the used glyphs and all the parts they are composed of. */
function collectOutlines(font: TtfReader, usedGlyphs: Iterable<number>): Map<number, Uint8Array> {
  const outlines = new Map<number, Uint8Array>();
  const pending = [0, ...usedGlyphs];
  // Only in a hostile font, where outlines overlap, do they add up to more than the table.
  let room = font.getTable("glyf")!.data.length;
  for (let glyph = pending.pop(); glyph !== undefined; glyph = pending.pop()) {
    if (outlines.has(glyph) || glyph >= font.glyphCount) {
      continue;
    }
    const outline = font.getOutline(glyph);
    if (outline.length <= room) {
      room -= outline.length;
      outlines.set(glyph, outline);
      addComponents(outline, pending);
    }
  }
  return outlines;
}

function addComponents(outline: Uint8Array, glyphs: number[]): void {
  const view = new DataView(outline.buffer, outline.byteOffset, outline.byteLength);
  if (view.byteLength < 10 || view.getInt16(0) >= 0) {
    return;
  }
  let position = 10;
  let flags = 0x20;
  while (flags & 0x20 && position + 4 <= view.byteLength) {
    flags = view.getUint16(position);
    glyphs.push(view.getUint16(position + 2));
    position += flags & 0x01 ? 8 : 6;
    position += flags & 0x08 ? 2 : flags & 0x40 ? 4 : flags & 0x80 ? 8 : 0;
  }
}

function createGlyphTables(
  font: TtfReader,
  outlines: Map<number, Uint8Array>,
): { glyf: Uint8Array; loca: Uint8Array } {
  let size = 0;
  for (const outline of outlines.values()) {
    size += getEvenLength(outline);
  }
  const glyf = new Uint8Array(size);
  const loca = new Uint8Array((font.glyphCount + 1) * (font.isLocaShort ? 2 : 4));
  const offsets = new DataView(loca.buffer);
  let offset = 0;
  for (let glyph = 0; glyph <= font.glyphCount; glyph++) {
    if (font.isLocaShort) {
      offsets.setUint16(2 * glyph, offset / 2);
    } else {
      offsets.setUint32(4 * glyph, offset);
    }
    const outline = outlines.get(glyph);
    if (outline) {
      glyf.set(outline, offset);
      offset += getEvenLength(outline);
    }
  }
  return { glyf, loca };
}

/** The short form of the offsets counts in twos. */
function getEvenLength(outline: Uint8Array): number {
  return outline.length + (outline.length & 1);
}

function getPaddedLength(data: Uint8Array): number {
  return (data.length + 3) & ~3;
}

/** The sum of the big-endian 32-bit words; missing last bytes count as 0. */
function getChecksum(data: Uint8Array): number {
  let sum = 0;
  for (let i = 0; i < data.length; i++) {
    sum = (sum + (data[i] << (24 - 8 * (i & 3)))) | 0;
  }
  return sum >>> 0;
}
