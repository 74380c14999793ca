import { isForBrowser } from "./browser-keys.ts";

const findRows = (list: Element) => [...list.querySelectorAll("[data-row]")];
const buttonsOf = (row: Element | undefined) => [...(row?.querySelectorAll("button") ?? [])];

/** How many items stand side by side: one in a list, more in a grid. */
export function countColumns(items: readonly Element[]): number {
  const top = (item: Element) => item.getBoundingClientRect().top;
  const next = items.findIndex((item) => top(item) !== top(items[0]));
  return next < 0 ? items.length : next;
}

/** The rows that can be seen whole. */
function findShown(list: HTMLElement): Element[] {
  const { top, bottom } = list.getBoundingClientRect();
  return findRows(list).filter((row) => {
    const place = row.getBoundingClientRect();
    return place.top >= top - 1 && place.bottom <= bottom + 1;
  });
}

/**
 * Makes a list one stop for Tab, where the arrow keys move among the rows and their buttons. Those
 * are no stops themselves. `scrollTo` returns when the rows at the new place are there. In a grid
 * each item counts as a row, and the keys also move sideways among them.
 */
export function followRowKeys(list: HTMLElement, scrollTo: (top: number) => void): () => void {
  const listening = new AbortController();
  const { signal } = listening;
  list.tabIndex = 0;

  const enter = ({ target }: FocusEvent) => {
    // A mouse puts the focus here too, and means no row by that.
    if (target === list && list.matches(":focus-visible"))
      buttonsOf(findShown(list)[0])[0]?.focus();
  };
  const leaveBackwards = (button: HTMLElement) => {
    // The way back leads past the list itself, which would send the focus to its rows again.
    [list.tabIndex, button.tabIndex] = [-1, 0];
    setTimeout(() => {
      [list.tabIndex, button.tabIndex] = [0, -1];
    });
  };
  const move = (event: KeyboardEvent) => {
    const { key, shiftKey } = event;
    const target = event.target as HTMLElement;
    const row = target.closest("[data-row]");
    if (!row || event.defaultPrevented || isForBrowser(event)) return;
    if (key === "Tab" && shiftKey) return leaveBackwards(target);

    const buttons = buttonsOf(row);
    const column = buttons.indexOf(target as HTMLButtonElement);
    const forward = getComputedStyle(list).direction === "rtl" ? -1 : 1;
    const { scrollTop, clientHeight, scrollHeight } = list;
    const focusRow = (next: Element | undefined) => {
      const others = buttonsOf(next);
      others[Math.min(column, others.length - 1)]?.focus();
    };
    const step = (way: number) => () => {
      const rows = findRows(list);
      focusRow(rows[rows.indexOf(row) + way * countColumns(rows)]);
    };
    const stepSideways = (way: number) => () => {
      const rows = findRows(list);
      const isGrid = countColumns(rows) > 1;
      const beside = isGrid ? buttonsOf(rows[rows.indexOf(row) + way]) : [];
      (buttons[column + way] ?? beside.at(way > 0 ? 0 : -1))?.focus();
    };
    const jump = (top: number, index: number) => () => {
      scrollTo(top);
      focusRow(findShown(list).at(index));
    };
    const go = {
      ArrowDown: step(1),
      ArrowUp: step(-1),
      ArrowRight: stepSideways(forward),
      ArrowLeft: stepSideways(-forward),
      Home: jump(0, 0),
      End: jump(scrollHeight, -1),
      PageUp: jump(scrollTop - clientHeight, 0),
      PageDown: jump(scrollTop + clientHeight, -1),
    }[key];
    if (!go) return;
    event.preventDefault();
    go();
  };
  list.addEventListener("focusin", enter, { signal });
  list.addEventListener("keydown", move, { signal });
  return () => listening.abort();
}
