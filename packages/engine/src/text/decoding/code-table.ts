import { maxCodeRanges } from "../../limits.ts";

interface CodeRange<Value> {
  readonly low: number;
  readonly high: number;
  readonly first: Value;
}

/** What character codes stand for. Ranges stay ranges: a file may claim four thousand million codes. */
export class CodeTable<Value> {
  readonly #single = new Map<number, Value>();
  readonly #ranges: CodeRange<Value>[] = [];
  readonly #advance: (value: Value, by: number) => Value;

  /** `advance` gives the value that stands so many codes behind another in a range. */
  constructor(advance: (value: Value, by: number) => Value) {
    this.#advance = advance;
  }

  /** What was set first stays. */
  set(low: number, high: number, first: Value): void {
    if (low === high) {
      if (!this.#single.has(low)) this.#single.set(low, first);
    } else if (low < high && this.#ranges.length < maxCodeRanges) {
      this.#ranges.push({ low, high, first });
    }
  }

  get(code: number): Value | undefined {
    const single = this.#single.get(code);
    if (single !== undefined) return single;
    const range = this.#ranges.find(({ low, high }) => code >= low && code <= high);
    return range && this.#advance(range.first, code - range.low);
  }
}
