import type { PdfStream } from "./pdf-stream.ts";

/** Remembers what was made of a stream until its data change: any number of pages may share one that is large. */
export class StreamFacts<Fact> {
  readonly #find: (stream: PdfStream) => Fact;
  readonly #known = new WeakMap<PdfStream, { data: Uint8Array; fact: Fact }>();

  constructor(find: (stream: PdfStream) => Fact) {
    this.#find = find;
  }

  of(stream: PdfStream): Fact {
    const data = stream.dataStream;
    const known = this.#known.get(stream);
    if (known?.data === data) return known.fact;
    const fact = this.#find(stream);
    this.#known.set(stream, { data, fact });
    return fact;
  }
}
