import type { DecodedBytes } from "./decoded-bytes.ts";
import { inflate } from "./inflate.ts";

/** Reads deflate data without a header, piece by piece. */
export class DeflateStream {
  private readonly decoded: DecodedBytes;
  private position = 0;

  constructor(data: Uint8Array, offset: number) {
    this.decoded = inflate(data.subarray(offset));
  }

  /** Fills the buffer from its start; returns how many bytes there were, 0 at the end. */
  read(buffer: Uint8Array, count = buffer.length): number {
    const piece = this.decoded.data.subarray(this.position, this.position + count);
    buffer.set(piece);
    this.position += piece.length;
    return piece.length;
  }
}
