import { request } from "../files/client.ts";
import { Queue } from "../queue.ts";
import type { Change, Settings, StoreName } from "./messages.ts";

/** Values by key that the host keeps. Reading is immediate, writing goes through to the host. */
class Store<Value> {
  readonly name: StoreName;
  readonly #values = new Map<string, Value>();
  readonly #listeners = new Map<string, Set<(value: Value | undefined) => void>>();

  constructor(name: StoreName) {
    this.name = name;
  }

  get(key: string): Value | undefined {
    return this.#values.get(key);
  }

  /** Completes when the host has written the value; without one the key is removed. */
  set(key: string, value: Value | undefined): Promise<void> {
    const written = send([this.name, key, value ?? null]);
    this.#change(key, value);
    return written;
  }

  /** Hears of changes made here and in other tabs, until the returned function is called. */
  onChange(key: string, listener: (value: Value | undefined) => void): () => void {
    const listeners = this.#listeners.get(key) ?? new Set();
    this.#listeners.set(key, listeners.add(listener));
    return () => listeners.delete(listener);
  }

  /** Takes over what the host has, except where a newer value is still on its way there. */
  replace(entries: Settings[StoreName], newer: readonly Change[]): void {
    const kept = new Map(entries as [string, Value][]);
    for (const [store, key] of newer) {
      if (store !== this.name) continue;
      const value = this.get(key);
      if (value === undefined) kept.delete(key);
      else kept.set(key, value);
    }
    for (const key of new Set([...this.#values.keys(), ...kept.keys()])) {
      const value = kept.get(key);
      if (JSON.stringify(value) !== JSON.stringify(this.get(key))) this.#change(key, value);
    }
  }

  #change(key: string, value: Value | undefined): void {
    if (value === undefined) this.#values.delete(key);
    else this.#values.set(key, value);
    for (const listener of this.#listeners.get(key) ?? []) listener(value);
  }
}

/** The preferences. `load` reads them and the other stores, once at the start. */
export const settings = Object.assign(new Store<unknown>("preferences"), { load });
/** The saved states of the application's state holders, by their names. */
export const snapshots = new Store<unknown>("snapshots");
/** When documents were last opened, by path, in milliseconds since the epoch. */
export const openingTimes = new Store<number>("openingTimes");

/** Larger requests must not outlive their page. */
const largestKeptAlive = 60_000;

const queue = new Queue();
let waiting: { changes: Change[]; written: Promise<void> } | undefined;
let otherTabs: BroadcastChannel | undefined;

function load(): Promise<void> {
  if (!otherTabs) {
    otherTabs = new BroadcastChannel("paperlon-settings");
    // Only the host knows the order of changes made in several tabs at once. A tab that misses one
    // for want of an answer learns of it with the next.
    otherTabs.onmessage = () => load().catch(() => undefined);
  }
  return queue.run(async () => {
    const kept: Settings = await (await request("GET", "/settings")).json();
    for (const store of [settings, snapshots, openingTimes]) {
      store.replace(kept[store.name], waiting?.changes ?? []);
    }
  });
}

/** Sends changes in order, and those that come while others are on their way together. */
function send(change: Change): Promise<void> {
  if (!waiting) {
    const changes: Change[] = [];
    const written = queue.run(async () => {
      waiting = undefined;
      const body = new TextEncoder().encode(JSON.stringify(changes));
      await request("PATCH", "/settings", {
        body,
        headers: { "content-type": "application/json" },
        keepalive: body.length < largestKeptAlive,
      });
      otherTabs?.postMessage("changed");
    });
    waiting = { changes, written };
  }
  waiting.changes.push(change);
  return waiting.written;
}
