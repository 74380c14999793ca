interface RowFocus {
  readonly element: HTMLElement;
  readonly isVisible: boolean;
  readonly list: Element;
  readonly row: number;
  readonly column: number;
}

const buttonsOf = (row: Element) => [...row.querySelectorAll<HTMLElement>("button")];

/** Gives the focus to the next row when the one that had it goes, as after its document was deleted. */
export function keepFocus(): void {
  let last: RowFocus | undefined;
  document.addEventListener("focusin", ({ target }) => {
    const element = target as HTMLElement;
    // What opens over a list returns to it.
    if (element.closest("[role$=dialog]")) return;
    const row = element.closest("li");
    last = row?.parentElement
      ? {
          element,
          isVisible: element.matches(":focus-visible"),
          list: row.parentElement,
          row: [...row.parentElement.children].indexOf(row),
          column: buttonsOf(row).indexOf(element),
        }
      : undefined;
  });
  const look = () => {
    if (!last || last.element.isConnected || document.activeElement !== document.body) return;
    const { list, row, column, isVisible } = last;
    const next = list.children[row] ?? list.lastElementChild;
    // Until the list is free again nothing happens.
    if (next) buttonsOf(next).at(column)?.focus({ preventScroll: true, focusVisible: isVisible });
  };
  const changes = { subtree: true, childList: true, attributeFilter: ["inert"] };
  new MutationObserver(look).observe(document.body, changes);
}
