/** Each is a file of its own, so that damage to one leaves the others whole. */
export const storeNames = ["preferences", "snapshots", "openingTimes"] as const;

export type StoreName = (typeof storeNames)[number];

/** What the host keeps: the values of each store by their keys. */
export type Settings = Record<StoreName, [key: string, value: unknown][]>;

/** A value of null removes the key. */
export type Change = [store: StoreName, key: string, value: unknown];
