/** Tells plain listeners that something changed, and property listeners what was asked for. */
export class ValueChangeNotifier<Property extends string> {
  /**
   * Called in the order they were added; a function added twice is called twice, and each removal
   * takes away one entry.
   */
  readonly #listeners: (() => void)[] = [];
  readonly #propertyListeners: ((property: Property) => void)[] = [];

  addListener(listener: () => void): void {
    this.#listeners.push(listener);
  }

  removeListener(listener: () => void): void {
    removeFirst(this.#listeners, listener);
  }

  /** @internal */
  addPropertyListener(listener: (property: Property) => void): void {
    this.#propertyListeners.push(listener);
  }

  /** @internal */
  removePropertyListener(listener: (property: Property) => void): void {
    removeFirst(this.#propertyListeners, listener);
  }

  protected notifyListeners(): void {
    // Goes through a copy, so a listener that removes itself doesn't make the loop skip the next
    // one. One added meanwhile waits for the next round.
    for (const listener of [...this.#listeners]) listener();
  }

  protected notifyPropertyChangedListeners(property: Property): void {
    for (const listener of [...this.#propertyListeners]) listener(property);
  }
}

function removeFirst<T>(list: T[], item: T): void {
  const index = list.indexOf(item);
  // For an unknown item the index is -1, with which splice would remove the last entry.
  if (index >= 0) list.splice(index, 1);
}
