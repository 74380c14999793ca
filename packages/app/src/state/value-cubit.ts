type Listener<T> = (value: T) => void;

/** Holds one value and tells its listeners of every change. */
export class ValueCubit<T> {
  #state: T;
  #hasPublished = false;
  #isClosed = false;
  readonly #listeners = new Set<Listener<T>>();

  constructor(initial: T) {
    this.#state = initial;
  }

  get state(): T {
    return this.#state;
  }

  /** Publishes a value. One equal to the last published reaches nobody. */
  update(value: T): void {
    if (this.#isClosed || (this.#hasPublished && Object.is(value, this.#state))) return;
    this.#hasPublished = true;
    this.#state = value;
    for (const listener of [...this.#listeners]) listener(value);
  }

  /** Calls the listener at every change, until the returned function is called. */
  readonly listen = (listener: Listener<T>): (() => void) => {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  };

  close(): void {
    this.#isClosed = true;
    this.#listeners.clear();
  }
}
