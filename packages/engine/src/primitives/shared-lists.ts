import type { PdfArray } from "./pdf-array.ts";

/** Reads each list once: any number of fonts or fields may share one that is long. */
export function onceForEach<Result>(
  read: (list: PdfArray) => Result,
): (list: PdfArray | undefined) => Result | undefined {
  const results = new WeakMap<PdfArray, Result>();
  return (list) => {
    if (list && !results.has(list)) results.set(list, read(list));
    return list && results.get(list);
  };
}
