/** Those who want to hear of something. */
export class Listeners<Event> {
  readonly #listeners = new Set<(event: Event) => void>();

  /** Calls the listener at every event, until the returned function is called. */
  readonly listen = (listener: (event: Event) => void): (() => void) => {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  };

  tell(event: Event): void {
    for (const listener of [...this.#listeners]) listener(event);
  }
}
