/**
 * Each is a file of its own, so that damage to one leaves the others whole. What is common holds for
 * every served folder.
 */
export const storeNames = ["preferences", "snapshots", "openingTimes", "common"] as const;

export type StoreName = (typeof storeNames)[number];

/** What the host keeps: the values of each store by their keys. */
export type Settings = Record<StoreName, [key: string, value: unknown][]>;

/** What comes to a list of texts, and what leaves it. */
export interface ListChange {
  readonly add?: readonly string[];
  readonly remove?: readonly string[];
}

/** The new value of a key, where null removes it, or a change to the list that it holds. */
export type Change = { readonly store: StoreName; readonly key: string } & (
  | { readonly value: unknown }
  | { readonly list: ListChange }
);

/** Stands in a store that was damaged and began anew, until the user has heard of it. */
export const damageMark = "wasDamaged";

export function applyChange(values: Map<string, unknown>, change: Change): void {
  const { key } = change;
  if ("list" in change) values.set(key, changeList(values.get(key), change.list));
  else if (change.value === null) values.delete(key);
  else values.set(key, change.value);
}

function changeList(list: unknown, { add = [], remove = [] }: ListChange): unknown[] {
  const kept = Array.isArray(list) ? list.filter((text) => !remove.includes(text)) : [];
  return [...new Set([...kept, ...add])];
}
