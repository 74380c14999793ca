import { PdfArgumentError } from "../errors.ts";

/** What a decoder made of its input: everything, or what came before the damage. */
export interface DecodedBytes {
  data: Uint8Array;
  complete: boolean;
}

/** A larger copy of `output` with at least `room` bytes free after the `used` ones. */
export function growOutput(
  output: Uint8Array,
  used: number,
  room: number,
  limit: number,
): Uint8Array {
  checkLimit(used, limit);
  const size = Math.max(used + room, Math.min(output.length * 2, limit + room));
  const larger = new Uint8Array(size);
  larger.set(output.subarray(0, used));
  return larger;
}

export function checkLimit(used: number, limit: number): void {
  if (used > limit) {
    throw new PdfArgumentError("The decoded data are too large.", {
      code: "damaged",
      value: limit,
    });
  }
}

/** The used part of an output buffer, copied when a view would keep much unused memory alive. */
export function trimOutput(output: Uint8Array, used: number): Uint8Array {
  return used * 4 >= output.length * 3 ? output.subarray(0, used) : output.slice(0, used);
}
