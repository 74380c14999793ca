/*
 * Turns a signature into compact binary data and back. Writing goes from the signature down to its
 * points, and each step returns small byte arrays that the Blob joins at the end. Reading takes
 * two passes: ValueReader first builds plain values, lists and raw records without knowing what
 * they mean, then the functions above it pick fields by number, check their types and fill in
 * defaults. Both directions rely on the big-endian order that DataView uses by default.
 */
import { PdfPoint } from "@paperlon/engine";
import { black } from "../colors/color.ts";
import type { Stroke } from "../strokes/stroke.ts";
import type { Signature } from "./signature.ts";

// A record has its type, the number of its fields, and before each field that one's own number. So
// versions can read each other's: they pass over what they don't know, and make up for what is
// missing. What a number stands for never changes.

const types = { signature: 0, stroke: 1, point: 2 };
/** The byte before a value that tells its kind. */
const kinds = { none: 0, integer: 1, double: 2, list: 3, record: 4 };

type Bytes = Uint8Array<ArrayBuffer>;

export function writeSignature({ strokes, width, height }: Signature): Blob {
  return new Blob(
    record(types.signature, list(strokes, writeStroke), double(width), double(height)),
  );
}

const writeStroke = ({ points, color, width }: Stroke) =>
  record(types.stroke, list(points, writePoint), integer(color), double(width));

const writePoint = ({ x, y }: PdfPoint) => record(types.point, double(x), double(y));

/**
 * The type, the count and the field numbers take one byte each, so none may exceed 255. A point is
 * 23 bytes: 4, 2, 2 for kind, type and count, then twice a number byte and a double of 9.
 */
function record(type: number, ...fields: Bytes[][]): Bytes[] {
  // A field's number is its place among the arguments, so new fields belong at the end: reordering
  // them would change what kept files mean.
  const numbered = fields.flatMap((field, number) => [Uint8Array.of(number), ...field]);
  return [Uint8Array.of(kinds.record, type, fields.length), ...numbered];
}

function list<T>(items: readonly T[], write: (item: T) => Bytes[]): Bytes[] {
  return [
    ...number(kinds.list, 4, (view) => view.setUint32(1, items.length)),
    ...items.flatMap(write),
  ];
}

/**
 * Unsigned, because a color such as 0xff27ae60 is beyond the range of a signed 32-bit integer.
 */
const integer = (value: number) => number(kinds.integer, 4, (view) => view.setUint32(1, value));
const double = (value: number) => number(kinds.double, 8, (view) => view.setFloat64(1, value));

function number(kind: number, size: number, set: (view: DataView) => void): Bytes[] {
  const view = new DataView(new ArrayBuffer(1 + size));
  view.setUint8(0, kind);
  set(view);
  return [new Uint8Array(view.buffer)];
}

/** Throws when the data are damaged. */
export function readSignature(data: Uint8Array): Signature {
  // Strokes without points are left out below, as a SmoothLine can't begin without a first one.
  const fields = fieldsOf(new ValueReader(data).read(), types.signature);
  return {
    strokes: listOf(fields.get(0))
      .map(toStroke)
      .filter(({ points }) => points.length > 0),
    width: numberOf(fields.get(1), 0),
    height: numberOf(fields.get(2), 0),
  };
}

function toStroke(record: unknown): Stroke {
  const fields = fieldsOf(record, types.stroke);
  return {
    points: listOf(fields.get(0)).map(toPoint),
    color: Math.trunc(numberOf(fields.get(1), black)),
    width: numberOf(fields.get(2), 0.33),
  };
}

function toPoint(record: unknown): PdfPoint {
  const fields = fieldsOf(record, types.point);
  // Coordinates have no default: one that is missing makes the whole signature unreadable.
  return new PdfPoint(numberOf(fields.get(0)), numberOf(fields.get(1)));
}

class RawRecord {
  readonly type: number;
  readonly fields = new Map<number, unknown>();

  constructor(type: number) {
    this.type = type;
  }
}

/** Reads values of any kind, one after the other. Throws where the data end too early. */
class ValueReader {
  readonly #view: DataView;
  #position = 0;

  constructor({ buffer, byteOffset, byteLength }: Uint8Array) {
    // The array may be a part of a larger buffer, so its offset and length have to be passed on.
    this.#view = new DataView(buffer, byteOffset, byteLength);
  }

  read(): unknown {
    const kind = this.#view.getUint8(this.#skip(1));
    if (kind === kinds.none) return undefined;
    if (kind === kinds.integer) return this.#view.getUint32(this.#skip(4));
    if (kind === kinds.double) return this.#view.getFloat64(this.#skip(8));
    if (kind === kinds.list) return this.#readList();
    if (kind === kinds.record) return this.#readRecord();
    // The length of an unknown kind can't be told, so it can't be passed over as an unknown field
    // can.
    throw damage();
  }

  #readList(): unknown[] {
    const items: unknown[] = [];
    // A count that is too large ends with the RangeError of the DataView, since each item takes at
    // least one byte.
    for (let left = this.#view.getUint32(this.#skip(4)); left > 0; left--) items.push(this.read());
    return items;
  }

  #readRecord(): RawRecord {
    const record = new RawRecord(this.#view.getUint8(this.#skip(1)));
    for (let left = this.#view.getUint8(this.#skip(1)); left > 0; left--) {
      // Arguments are evaluated from left to right, which reads the number before the value.
      // Unknown fields are read as well, or the position would be wrong for the next.
      record.fields.set(this.#view.getUint8(this.#skip(1)), this.read());
    }
    return record;
  }

  /** Gives the position before the bytes that are passed. */
  #skip(length: number): number {
    this.#position += length;
    return this.#position - length;
  }
}

function fieldsOf(record: unknown, type: number): ReadonlyMap<number, unknown> {
  if (record instanceof RawRecord && record.type === type) return record.fields;
  throw damage();
}

function listOf(value: unknown = []): readonly unknown[] {
  if (Array.isArray(value)) return value;
  throw damage();
}

function numberOf(value: unknown, missing?: number): number {
  const number = value ?? missing;
  // Number.isFinite converts nothing, so lists, records and undefined fail here like NaN and the
  // infinities.
  if (Number.isFinite(number)) return number as number;
  throw damage();
}

function damage(): Error {
  return new Error("The record is damaged");
}
