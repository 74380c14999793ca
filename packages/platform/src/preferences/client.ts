import { Queue } from "../queue.ts";
import { request } from "../session/request.ts";
import {
  applyChange,
  type Change,
  damageMark,
  type ListChange,
  type Settings,
  type StoreName,
} from "./messages.ts";

/** Values by key that the host keeps. Reading is immediate, writing goes through to the host. */
class Store<Value> {
  readonly name: StoreName;
  readonly #values = new Map<string, unknown>();
  /** What the host has, as far as this tab knows. */
  #kept = new Map<string, unknown>();
  readonly #listeners = new Map<string, Set<(value: Value | undefined) => void>>();

  constructor(name: StoreName) {
    this.name = name;
  }

  get(key: string): Value | undefined {
    return this.#values.get(key) as Value | undefined;
  }

  get isEmpty(): boolean {
    return this.#values.size === 0;
  }

  /** Completes when the host has written the value; without one the key is removed. */
  set(key: string, value: Value | undefined): Promise<void> {
    return this.#change({ store: this.name, key, value: value ?? null });
  }

  /**
   * Changes a list of texts. The host does the same to its own list, which may hold what this tab
   * doesn't know of. What can't be kept is taken back.
   */
  async changeList(key: string, list: ListChange): Promise<void> {
    try {
      await this.#change({ store: this.name, key, list });
    } catch (error) {
      this.#renew([key]);
      throw error;
    }
  }

  /** Hears of changes made here and in other tabs, until the returned function is called. */
  onChange(key: string, listener: (value: Value | undefined) => void): () => void {
    const listeners = this.#listeners.get(key) ?? new Set();
    this.#listeners.set(key, listeners.add(listener));
    return () => listeners.delete(listener);
  }

  /** Takes over what the host has. */
  replace(entries: Settings[StoreName]): void {
    this.#kept = new Map(entries);
    this.#renew(new Set([...this.#values.keys(), ...this.#kept.keys()]));
  }

  /** Notes what the host has written. */
  confirm(changes: readonly Change[]): void {
    for (const change of changes) if (change.store === this.name) applyChange(this.#kept, change);
  }

  #change(change: Change): Promise<void> {
    const written = send(change);
    this.#take(change);
    return written;
  }

  /** Sets keys to what the host has and to the changes that are still on their way there. */
  #renew(keys: Iterable<string>): void {
    const next = new Map(this.#kept);
    for (const change of waiting?.changes ?? []) {
      if (change.store === this.name) applyChange(next, change);
    }
    for (const key of keys) {
      const value = next.get(key);
      if (JSON.stringify(value) === JSON.stringify(this.get(key))) continue;
      this.#take({ store: this.name, key, value: value ?? null });
    }
  }

  #take(change: Change): void {
    applyChange(this.#values, change);
    const value = this.get(change.key);
    for (const listener of this.#listeners.get(change.key) ?? []) listener(value);
  }
}

/** The preferences. `load` reads them and the other stores, once at the start. */
export const settings = Object.assign(new Store<unknown>("preferences"), { load, takeDamage });
/** The saved states of the application's state holders, by their names. */
export const snapshots = new Store<unknown>("snapshots");
/** When documents were last opened, by path, in milliseconds since the epoch. */
export const openingTimes = new Store<number>("openingTimes");
/** Preferences and states that hold whichever folder is served. */
export const commonSettings = new Store<unknown>("common");

const stores = [settings, snapshots, openingTimes, commonSettings];

/** Larger requests must not outlive their page. */
const largestKeptAlive = 60_000;

const queue = new Queue();
let isRead = false;
let waiting: { changes: Change[]; written: Promise<void> } | undefined;
let otherTabs: BroadcastChannel | undefined;

function load(): Promise<void> {
  if (!otherTabs) {
    otherTabs = new BroadcastChannel("paperlon-settings");
    // Only the host knows the order of changes made in several tabs at once. A tab that misses one
    // for want of an answer learns of it with the next.
    otherTabs.onmessage = () => load().catch(() => undefined);
  }
  return queue.run(read);
}

/** Whether something was damaged and began anew since this was last asked. */
function takeDamage(): boolean {
  const damaged = stores.filter((store) => store.get(damageMark));
  for (const store of damaged) store.set(damageMark, undefined).catch(() => undefined);
  return damaged.length > 0;
}

async function read(): Promise<void> {
  const kept: Settings = await (await request("GET", "/settings")).json();
  isRead = true;
  for (const store of stores) store.replace(kept[store.name]);
}

/** Sends changes in order, and those that come while others are on their way together. */
function send(change: Change): Promise<void> {
  if (!waiting) {
    const changes: Change[] = [];
    const written = queue.run(async () => {
      try {
        // Nothing is written over settings that nobody could read.
        if (!isRead) await read();
      } finally {
        waiting = undefined;
      }
      const body = new TextEncoder().encode(JSON.stringify(changes));
      await request("PATCH", "/settings", {
        body,
        headers: { "content-type": "application/json" },
        keepalive: body.length < largestKeptAlive,
      });
      for (const store of stores) store.confirm(changes);
      otherTabs?.postMessage("changed");
    });
    waiting = { changes, written };
  }
  waiting.changes.push(change);
  return waiting.written;
}
