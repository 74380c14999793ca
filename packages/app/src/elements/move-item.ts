/** A list like the given one where an item was moved so that it has the new index afterwards. */
export function moveItem<Item>(items: readonly Item[], oldIndex: number, newIndex: number): Item[] {
  const moved = [...items];
  moved.splice(newIndex, 0, ...moved.splice(oldIndex, 1));
  return moved;
}
