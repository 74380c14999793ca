/** Reads each thing once, as long as it lives: any number of others may share one that is long. */
export function onceForEach<Source extends object, Result>(
  read: (source: Source) => Result,
): (source: Source) => Result {
  const results = new WeakMap<Source, { readonly result: Result }>();
  return (source) => {
    const known = results.get(source) ?? { result: read(source) };
    results.set(source, known);
    return known.result;
  };
}
