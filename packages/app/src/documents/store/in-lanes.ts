/** So many items are worked on at the same time. A browser refuses requests when there are too many. */
const lanes = 4;

/** Works on all items, a few at a time. The results are in the order of the items. */
export async function inLanes<Item, Result>(
  items: readonly Item[],
  work: (item: Item) => Promise<Result>,
): Promise<Result[]> {
  const results: Result[] = [];
  // Unlike the array's own iterator, this one ends for all lanes when the work fails in one.
  const rest = (function* () {
    yield* items.entries();
  })();
  const workOn = async () => {
    for (const [index, item] of rest) results[index] = await work(item);
  };
  await Promise.all(Array.from({ length: lanes }, workOn));
  return results;
}
