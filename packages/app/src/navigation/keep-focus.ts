interface LastFocus {
  readonly element: HTMLElement;
  readonly isVisible: boolean;
  /** Where its row or tool was, and all that this was in. */
  readonly places: readonly Place[];
}

interface Place {
  readonly parent: Element;
  readonly index: number;
}

/**
 * Gives the focus to the next row when the one that had it goes, as after its document was deleted. It
 * goes to the row's first button, which never deletes that one too. After the last row, a hint, or a
 * tool that made room for others, it goes to what is nearest.
 */
export function keepFocus(): void {
  let last: LastFocus | undefined;
  const look = () => {
    if (!last || last.element.isConnected || document.activeElement !== document.body) return;
    // Until the list is free again nothing happens.
    findNearest(last.places)?.focus({ preventScroll: true, focusVisible: last.isVisible });
  };
  const changes = { subtree: true, childList: true, attributeFilter: ["inert"] };
  const observer = new MutationObserver(look);
  document.addEventListener("focusin", () => {
    // A list that gets it has passed it on to a row by now.
    const element = document.activeElement as HTMLElement;
    // What opens over a list returns to it.
    if (element.closest("[role$=dialog]")) return;
    const row = element.closest("li, [role=note], header button, footer button");
    const isVisible = element.matches(":focus-visible");
    last = row ? { element, isVisible, places: placesOf(row) } : undefined;
    // Pages that are scrolled change all the time, and have no rows.
    if (last) observer.observe(document.body, changes);
    else observer.disconnect();
  });
}

function placesOf(row: Element): Place[] {
  const places: Place[] = [];
  for (let element = row; !element.matches("main") && element.parentElement; ) {
    const parent = element.parentElement;
    places.push({ parent, index: [...parent.children].indexOf(element) });
    element = parent;
  }
  return places;
}

function findNearest(places: readonly Place[]): HTMLElement | undefined {
  for (const { parent, index } of places) {
    if (!parent.isConnected) continue;
    const next = parent.children[index] ?? parent.lastElementChild;
    const button = next?.closest("button") ?? next?.querySelector("button");
    if (button) return button;
  }
  return undefined;
}
