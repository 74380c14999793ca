// ISO 32000-2, 7.5.4 and 7.5.8: cross-reference tables and streams.

import { PdfArray, type PdfDictionary, PdfStream } from "../primitives/index.ts";
import type { CrossReferenceEntries } from "./cross-reference-entries.ts";

/** Where a written object stands. */
type Entry =
  | { readonly type: "free" }
  | { readonly type: "normal"; readonly offset: number; readonly generation: number }
  | { readonly type: "packed"; readonly objectStream: number; readonly index: number };

interface Subsection {
  readonly start: number;
  readonly entries: readonly Entry[];
}

/** The cross-reference section of a save in progress. */
export class CrossReferenceWriter {
  readonly #entries = new Map<number, Entry>([[0, { type: "free" }]]);

  addObject(objectNumber: number, generation: number, offset: number): void {
    this.#entries.set(objectNumber, { type: "normal", offset, generation });
  }

  addPacked(objectNumber: number, objectStream: number, index: number): void {
    this.#entries.set(objectNumber, { type: "packed", objectStream, index });
  }

  /** Takes over the entries of a loaded file, apart from those of objects that were written anew. */
  addEntries(entries: CrossReferenceEntries): void {
    for (const objectNumber of entries.objectNumbers()) {
      if (this.#entries.has(objectNumber)) continue;
      const objectStream = entries.objectStream(objectNumber);
      if (objectStream > 0) {
        this.addPacked(objectNumber, objectStream, entries.index(objectNumber));
      } else {
        const generation = entries.generation(objectNumber);
        this.addObject(objectNumber, generation, entries.offset(objectNumber));
      }
    }
  }

  get hasPacked(): boolean {
    for (const { type } of this.#entries.values()) if (type === "packed") return true;
    return false;
  }

  /** The rows of a classic table, 20 bytes each. */
  toTable(): string {
    const lines: string[] = [];
    for (const { start, entries } of this.#subsections()) {
      lines.push(`${start} ${entries.length}\r\n`);
      for (const entry of entries) {
        const [offset, generation, kind] =
          entry.type === "normal" ? [entry.offset, entry.generation, "n"] : [0, 65535, "f"];
        const columns = [String(offset).padStart(10, "0"), String(generation).padStart(5, "0")];
        lines.push(`${columns.join(" ")} ${kind}\r\n`);
      }
    }
    return lines.join("");
  }

  /** A cross-reference stream that holds `trailer`'s entries besides its own. */
  toStream(trailer: PdfDictionary): PdfStream {
    const subsections = this.#subsections();
    const rows = subsections.flatMap(({ entries }) => entries.map(toFields));
    const widths = [1, fieldWidth(rows, 1), fieldWidth(rows, 2)];
    const data = new Uint8Array(rows.length * (1 + widths[1] + widths[2]));
    let at = 0;
    for (const row of rows) {
      row.forEach((value, field) => {
        at += widths[field];
        // Offsets may pass 32 bits, where shifts would wrap around.
        for (let i = 1, rest = value; i <= widths[field]; i++, rest = Math.floor(rest / 256)) {
          data[at - i] = rest % 256;
        }
      });
    }
    const stream = new PdfStream();
    stream.copyDictionary(trailer);
    stream.setName("Type", "XRef");
    stream.addItems("W", new PdfArray(widths));
    stream.addItems("Index", new PdfArray(subsections.flatMap((s) => [s.start, s.entries.length])));
    stream.setData(data);
    stream.encrypt = false;
    stream.blockEncryption = true;
    return stream;
  }

  /** Runs of consecutive object numbers. */
  #subsections(): Subsection[] {
    const sorted = [...this.#entries].sort(([a], [b]) => a - b);
    const subsections: { start: number; entries: Entry[] }[] = [];
    let next = -1;
    for (const [objectNumber, entry] of sorted) {
      if (objectNumber !== next) subsections.push({ start: objectNumber, entries: [] });
      subsections.at(-1)!.entries.push(entry);
      next = objectNumber + 1;
    }
    return subsections;
  }
}

function toFields(entry: Entry): readonly [type: number, second: number, third: number] {
  switch (entry.type) {
    case "free":
      return [0, 0, -1]; // All bytes 255, whatever the width.
    case "normal":
      return [1, entry.offset, entry.generation];
    case "packed":
      return [2, entry.objectStream, entry.index];
  }
}

/** Bytes for the largest value of a field, which stays below the one with all bytes 255. */
function fieldWidth(rows: readonly (readonly number[])[], field: number): number {
  const largest = rows.reduce((most, row) => Math.max(most, row[field]), 0);
  return Math.ceil(Math.log2(largest + 2) / 8);
}
