type Type<T> = new () => T;

/** Hands out one object of each type, made when it is first asked for. */
export class Holders {
  readonly #held = new Map<Type<unknown>, unknown>();

  get<T>(type: Type<T>): T {
    if (!this.#held.has(type)) this.#held.set(type, new type());
    return this.#held.get(type) as T;
  }

  close(): void {
    for (const held of this.#held.values()) (held as Partial<{ close(): void }>).close?.();
    this.#held.clear();
  }
}

/** What the whole application shares, for as long as it runs. */
export const registry = new Holders();
