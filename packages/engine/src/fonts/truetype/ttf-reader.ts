// OpenType: the tables of a font file.

import { decodeBigEndian, latin1Text } from "../../bytes.ts";
import { PdfArgumentError } from "../../errors.ts";
import { CharacterMap } from "./character-map.ts";

/** A font's measures; lengths are thousandths of the font size. */
export interface TtfMetrics {
  readonly familyName: string;
  readonly postScriptName: string;
  /** 1 bold, 2 italic. */
  readonly macStyle: number;
  readonly isSymbol: boolean;
  readonly isFixedPitch: boolean;
  readonly italicAngle: number;
  readonly ascent: number;
  readonly descent: number;
  readonly lineGap: number;
  /**
   * Despite the names, this and winDescent come from the typographic values of the table "OS/2";
   * ascent and descent come from "hhea".
   */
  readonly winAscent: number;
  readonly winDescent: number;
  readonly leading: number;
  readonly capHeight: number;
  readonly stemV: number;
  readonly xMin: number;
  readonly xMax: number;
  /** The widths of the characters 0 to 255. */
  readonly widthTable: readonly number[];
}

interface TtfTable {
  readonly data: Uint8Array;
  readonly checksum: number;
}

const space = 0x20;

/** Reads a TrueType font, or the first one of a collection; fails at once when it could not be embedded. */
export class TtfReader {
  readonly metrics: TtfMetrics;
  readonly glyphCount: number;
  readonly #tables: Map<string, TtfTable>;
  readonly #characters: CharacterMap;
  /** The advance widths; all further glyphs have the last one. */
  readonly #widths: Float64Array;
  readonly #glyf: Uint8Array;
  readonly #loca: DataView;
  /**
   * The short form stores half of each offset in 16 bits, the long form the whole offset in 32.
   */
  readonly isLocaShort: boolean;

  constructor(fontData: Uint8Array) {
    // This has to come first, as all the views below are looked up in these tables. A table that
    // is required but absent ends the construction there.
    this.#tables = readTableDirectory(fontData);
    const head = this.#getView("head");
    this.glyphCount = this.#getView("maxp").getUint16(4);
    this.#glyf = this.#getRequiredTable("glyf").data;
    this.#loca = this.#getView("loca");
    this.isLocaShort = head.getInt16(50) === 0;
    const unitsPerEm = head.getUint16(18);
    this.#widths = this.#readWidths(unitsPerEm);
    const counts = [unitsPerEm, this.glyphCount, this.#glyf.length, this.#widths.length];
    // The widths above may have been divided by 0, which gives NaN or Infinity but doesn't throw,
    // so the check can wait until here. Without it, an empty list of widths would make
    // getGlyphWidth read at index -1.
    if (counts.includes(0)) {
      throw unreadable();
    }
    this.#characters = new CharacterMap(this.#getView("cmap"), this.glyphCount);
    // The table of widths in the metrics is made with getCharWidth, so the characters and the
    // widths must be set before this.
    this.metrics = this.#readMetrics(head, 1000 / unitsPerEm);
  }

  getTable(tag: string): TtfTable | undefined {
    return this.#tables.get(tag);
  }

  /** Whether the font itself has the character. */
  hasCharacter(code: number): boolean {
    return this.#characters.getGlyph(code) !== 0;
  }

  /** The glyph that a code point is drawn with: the space for a character the font lacks, 0 when it lacks that too. */
  getGlyph(code: number): number {
    return this.#characters.getGlyph(code) || this.#characters.getGlyph(space);
  }

  getGlyphWidth(glyph: number): number {
    // With three widths, glyph 10 gets the one at index 2.
    return this.#widths[Math.min(glyph, this.#widths.length - 1)];
  }

  getCharWidth(code: number): number {
    const glyph = this.getGlyph(code);
    // Glyph 0 means that there is not even a space to draw, so the character takes no room.
    return glyph === 0 ? 0 : this.getGlyphWidth(glyph);
  }

  /** A glyph's description, empty for a blank one and for one that the font doesn't have. */
  getOutline(glyph: number): Uint8Array {
    const size = this.isLocaShort ? 2 : 4;
    const position = glyph * size;
    // An outline ends where the next one starts, so two entries must lie within the table. In the
    // short form glyph 5 needs the bytes 10 to 13.
    if (position + 2 * size > this.#loca.byteLength) {
      return this.#glyf.subarray(0, 0);
    }
    // Entries of 50 and 80 in the short form give the bytes 100 to 159; two equal entries give an
    // empty outline. The result is a view of the font's bytes, not a copy, so it must not be
    // written to.
    return this.isLocaShort
      ? this.#glyf.subarray(
          2 * this.#loca.getUint16(position),
          2 * this.#loca.getUint16(position + 2),
        )
      : this.#glyf.subarray(this.#loca.getUint32(position), this.#loca.getUint32(position + 4));
  }

  #getRequiredTable(tag: string): TtfTable {
    const table = this.#tables.get(tag);
    if (!table) {
      throw unreadable();
    }
    return table;
  }

  #getView(tag: string): DataView {
    const { data } = this.#getRequiredTable(tag);
    // A table is a part of a larger buffer. Without its offset and length the view would start at
    // the beginning of that buffer.
    return new DataView(data.buffer, data.byteOffset, data.byteLength);
  }

  #readWidths(unitsPerEm: number): Float64Array {
    const hmtx = this.#getView("hmtx");
    // An entry has four bytes, the width being the first two. The count in "hhea" is limited to
    // what "hmtx" can hold: 500 announced entries in 400 bytes become 100.
    const count = Math.min(this.#getView("hhea").getUint16(34), hmtx.byteLength >> 2);
    const widths = new Float64Array(count);
    for (let i = 0; i < count; i++) {
      // Widths are whole thousandths, rounded down: 1139 of 2048 units are 556.15 and become 556.
      widths[i] = Math.floor((hmtx.getUint16(4 * i) * 1000) / unitsPerEm);
    }
    return widths;
  }

  #readMetrics(head: DataView, scale: number): TtfMetrics {
    const hhea = this.#getView("hhea");
    const os2 = this.#getView("OS/2");
    const post = this.#getView("post");
    const typoAscender = os2.getInt16(68);
    const typoDescender = os2.getInt16(70);
    // Before version 2 the table has no such field. The 0 then leads to the default of 700 below,
    // as does a 0 in the font itself.
    const capHeight = os2.getUint16(0) < 2 ? 0 : os2.getInt16(88);
    return {
      familyName: this.#readName(1),
      postScriptName: this.#readName(6),
      macStyle: head.getUint16(44) & 3,
      isSymbol: this.#characters.isSymbol,
      isFixedPitch: post.getUint32(12) !== 0,
      italicAngle: post.getInt32(4) / 0x10000,
      ascent: hhea.getInt16(4) * scale,
      descent: hhea.getInt16(6) * scale,
      lineGap: Math.ceil(hhea.getInt16(8) * scale),
      winAscent: typoAscender * scale,
      winDescent: typoDescender * scale,
      leading: (typoAscender + os2.getInt16(72) - typoDescender) * scale,
      capHeight: capHeight === 0 ? 700 : capHeight * scale,
      stemV: 80,
      xMin: head.getInt16(36) * scale,
      xMax: head.getInt16(40) * scale,
      widthTable: Array.from({ length: 256 }, (_, code) => this.getCharWidth(code)),
    };
  }

  /**
   * Takes the first record with the name's number, whatever its language. Platform 1 is read as
   * Latin-1, all others as big-endian text. A font without the name is refused.
   */
  #readName(nameID: number): string {
    const names = this.#getView("name");
    // The header has 6 bytes and a record 12, so a table of 100 bytes is searched for 7 records at
    // most, even if it announces more.
    const count = Math.min(names.getUint16(2), Math.floor((names.byteLength - 6) / 12));
    for (let i = 0; i < count; i++) {
      const record = 6 + 12 * i;
      if (names.getUint16(record + 6) === nameID) {
        // The record's own offset counts from the start of the text storage, whose place in the
        // table is at byte 4.
        const start = names.getUint16(4) + names.getUint16(record + 10);
        const data = this.#getRequiredTable("name").data;
        const text = data.subarray(start, start + names.getUint16(record + 8));
        return names.getUint16(record) === 1 ? latin1Text(text) : decodeBigEndian(text);
      }
    }
    throw unreadable();
  }
}

function unreadable(): PdfArgumentError {
  return new PdfArgumentError("Can not read TTF font data", { code: "damaged" });
}

function readTableDirectory(fontData: Uint8Array): Map<string, TtfTable> {
  const view = new DataView(fontData.buffer, fontData.byteOffset, fontData.byteLength);
  // The reads up to the collection's first font offset, at bytes 12 to 15, need this much.
  if (view.byteLength < 16) {
    throw unreadable();
  }
  const tagAt = (position: number) => latin1Text(fontData, position, position + 4);
  const isCollection = tagAt(0) === "ttcf";
  // Fonts with the tag "OTTO", whose outlines aren't in "glyf", are refused here too.
  if (!isCollection && view.getUint32(0) !== 0x10000 && tagAt(0) !== "true") {
    throw unreadable();
  }
  // Only the directory is found through this offset. The offsets of the tables count from the
  // start of the data in a collection as well.
  const directory = isCollection ? view.getUint32(12) : 0;
  const records = Array.from({ length: view.getUint16(directory + 4) }, (_, index) => {
    const record = directory + 12 + 16 * index;
    return {
      tag: tagAt(record),
      checksum: view.getUint32(record + 4),
      offset: view.getUint32(record + 8),
      length: view.getUint32(record + 12),
    };
  });

  // Fonts cut out of a collection may still have their offsets in it: there the first table follows the directory.
  let shift = 0;
  const head = records.find((record) => record.tag === "head");
  // The number at byte 12 is the same in every "head" table, which makes it possible to tell
  // whether an offset really leads to one.
  const isHead = (offset: number) =>
    offset >= 0 && offset + 16 <= view.byteLength && view.getUint32(offset + 12) === 0x5f0f3cf5;
  if (!isCollection && head && !isHead(head.offset)) {
    const lowest = Math.min(...records.map((record) => record.offset));
    const expected = 12 + 16 * records.length;
    // With 10 tables the directory ends at 172. If the lowest offset is 5172 and that of "head"
    // 5400, it is looked for at 400, and when it is there all tables move by -5000. Otherwise the
    // offsets stay as they are.
    shift = isHead(head.offset - lowest + expected) ? expected - lowest : 0;
  }
  return new Map(
    records.map(({ tag, checksum, offset, length }) => [
      tag,
      { checksum, data: fontData.subarray(offset + shift, offset + shift + length) },
    ]),
  );
}
