interface RowFocus {
  readonly element: HTMLElement;
  readonly isVisible: boolean;
  readonly list: Element;
  readonly index: number;
}

/**
 * Gives the focus to the next row when the one that had it goes, as after its document was deleted. It
 * goes to the row's first button, which never deletes that one too.
 */
export function keepFocus(): void {
  let last: RowFocus | undefined;
  const look = () => {
    if (!last || last.element.isConnected || document.activeElement !== document.body) return;
    const { list, index, isVisible } = last;
    const next = list.children[index] ?? list.lastElementChild;
    // Until the list is free again nothing happens.
    next?.querySelector("button")?.focus({ preventScroll: true, focusVisible: isVisible });
  };
  const changes = { subtree: true, childList: true, attributeFilter: ["inert"] };
  const observer = new MutationObserver(look);
  document.addEventListener("focusin", ({ target }) => {
    const element = target as HTMLElement;
    // What opens over a list returns to it.
    if (element.closest("[role$=dialog]")) return;
    const row = element.closest("li");
    const list = row?.parentElement;
    const isVisible = element.matches(":focus-visible");
    last = list ? { element, isVisible, list, index: [...list.children].indexOf(row) } : undefined;
    // Pages that are scrolled change all the time, and have no rows.
    if (last) observer.observe(document.body, changes);
    else observer.disconnect();
  });
}
