import { appRouter } from "../../navigation/app-router.ts";
import { registry } from "../../state/holders.ts";
import { AllFileCubit } from "../store/all-file-cubit.ts";

interface Place {
  readonly row: Element;
  readonly top: number;
  readonly bottom: number;
}

/** A row that stands where another one did. */
interface Arrival {
  readonly row: Element;
  readonly other: Element;
}

/**
 * Keeps a tap from a document that has just taken another one's place: it was meant for that one. Where
 * people sort or scroll, each row answers at once. Returns how to stop that.
 */
export function guardRows(list: HTMLElement): () => void {
  const listening = new AbortController();
  const options = { signal: listening.signal, capture: true };
  /** When people first saw the rows that have arrived. */
  const seen = new WeakMap<Element, number>();
  let findUnseen: (() => Arrival[]) | undefined;
  let pressTime = 0;
  let lastTapped: Element | undefined;

  // Hears of a change right before the rows are drawn anew.
  const follow = () => {
    if (findUnseen) return;
    const before = findPlaces(list);
    const { scrollTop } = list;
    findUnseen = () => findArrivals(list, before, scrollTop);
    // On a busy page a frame is painted long after it was begun.
    requestAnimationFrame(() => setTimeout(noteSeen));
  };
  const noteSeen = () => {
    for (const { row, other } of findUnseen!()) {
      // Who has made a document leave by a tap may go on with the next one.
      const isExpected = other === lastTapped && !other.isConnected;
      seen.set(row, isExpected ? Number.NEGATIVE_INFINITY : performance.now());
    }
    findUnseen = undefined;
  };
  const press = ({ timeStamp }: PointerEvent) => {
    pressTime = timeStamp;
  };
  const guard = (event: MouseEvent) => {
    const tapped = (event.target as Element).closest("[data-row]");
    // Keys click without a count. The focus moves with its row.
    if (!tapped || event.detail === 0) return;
    const isUnseen = findUnseen?.().some(({ row }) => row === tapped);
    const time = pressTime - (seen.get(tapped) ?? Number.NEGATIVE_INFINITY);
    if (isUnseen || time < appRouter.taps.reactionTime) event.stopPropagation();
    else lastTapped = tapped;
  };
  const stopFollowing = registry.get(AllFileCubit).listen(follow);
  list.addEventListener("pointerdown", press, options);
  list.addEventListener("click", guard, options);
  return () => {
    stopFollowing();
    listening.abort();
  };
}

function findPlaces(list: HTMLElement): Place[] {
  return Array.from(list.querySelectorAll("[data-row]"), (row) => {
    const { top, bottom } = row.getBoundingClientRect();
    return { row, top, bottom };
  });
}

function findArrivals(list: HTMLElement, before: readonly Place[], scrollTop: number): Arrival[] {
  // A list that gets shorter at its end scrolls back by itself. All else people have scrolled ...
  const start = Math.min(scrollTop, list.scrollHeight - list.clientHeight);
  const scrolled = list.scrollTop - start;
  return findPlaces(list).flatMap(({ row, top, bottom }) => {
    // Neighbours touch each other.
    const findOther = (shift: number) =>
      before.find(
        (old) =>
          old.row !== row &&
          Math.min(old.bottom, bottom + shift) - Math.max(old.top, top + shift) > 1,
      )?.row;
    // ... or the browser, which keeps what is in sight in its place.
    const other = findOther(0) && findOther(scrolled);
    return other ? [{ row, other }] : [];
  });
}
