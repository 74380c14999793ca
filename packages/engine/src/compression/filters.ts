// ISO 32000-2, 7.4: filters.

import { maxUnpackedBytes } from "../limits.ts";
import { decodeAscii85, decodeAsciiHex } from "./ascii-filters.ts";
import type { DecodedBytes } from "./decoded-bytes.ts";
import { inflateZlib } from "./inflate.ts";
import { decodeLzw } from "./lzw.ts";
import { type PredictorParams, undoPredictor } from "./predictor.ts";
import { decodeRunLength } from "./run-length.ts";

/** The entries of a /DecodeParms dictionary; what is absent has its default. */
export interface FilterParams extends PredictorParams {
  earlyChange?: number;
}

export interface StreamFilter {
  name: string;
  params?: FilterParams;
}

type Decoder = (data: Uint8Array, params: FilterParams, limit: number) => DecodedBytes;

const decodeFlate: Decoder = (data, params, limit) => {
  const decoded = inflateZlib(data, limit);
  // Some writers name the filter and then store plain data.
  if (decoded.data.length === 0 && !decoded.complete) return { data, complete: false };
  return thenUndoPredictor(decoded, params);
};

const decodeLzwFilter: Decoder = (data, params, limit) =>
  thenUndoPredictor(decodeLzw(data, params.earlyChange ?? 1, limit), params);

function thenUndoPredictor(decoded: DecodedBytes, params: FilterParams): DecodedBytes {
  const { data, complete } = undoPredictor(decoded.data, params);
  return { data, complete: complete && decoded.complete };
}

const decoders = new Map<string, Decoder>([
  ["FlateDecode", decodeFlate],
  ["Fl", decodeFlate],
  ["LZWDecode", decodeLzwFilter],
  ["LZW", decodeLzwFilter],
  ["ASCII85Decode", (data, _params, limit) => decodeAscii85(data, limit)],
  ["A85", (data, _params, limit) => decodeAscii85(data, limit)],
  ["ASCIIHexDecode", decodeAsciiHex],
  ["AHx", decodeAsciiHex],
  ["RunLengthDecode", (data, _params, limit) => decodeRunLength(data, limit)],
  ["RL", (data, _params, limit) => decodeRunLength(data, limit)],
  // Decryption is done before any filter runs.
  ["Crypt", (data) => ({ data, complete: true })],
]);

/**
 * Runs data through the filters of a stream, in order.
 *
 * `complete` tells whether all of them succeeded. A damaged one passes on what it decoded before the damage; an image
 * filter or an unknown one ends the work, and the data that reached it are the result.
 *
 * Throws a `PdfArgumentError` only for predictor parameters that make no sense ("Invalid Format") and for data that
 * decode to more than `limit` bytes in all.
 */
export function decodeFilters(
  data: Uint8Array,
  filters: readonly StreamFilter[],
  limit = maxUnpackedBytes(data.length),
): DecodedBytes {
  const result = { data, complete: true };
  let left = limit;
  for (const { name, params = {} } of filters) {
    const decode = decoders.get(name);
    if (!decode) return { ...result, complete: false };
    if (result.data.length === 0) continue;
    const decoded = decode(result.data, params, left);
    if (decoded.data !== result.data) left -= decoded.data.length;
    result.data = decoded.data;
    result.complete &&= decoded.complete;
  }
  return result;
}
