import {
  createContext,
  type ReactNode,
  type UIEvent,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
} from "react";
import { flushSync } from "react-dom";
import { followRowKeys } from "../../elements/row-keys.ts";
import { guardRows } from "./guard-rows.ts";
import styles from "./scroller.module.css";

/** The `tabIndex` of a row's buttons: in a list, Tab stops once and the arrow keys do the rest. */
export const RowTabIndex = createContext(0);

interface ScrollerProps {
  children: ReactNode;
  onScroll?: () => void;
  /** What pulling the content down does. */
  onRefresh?: (() => Promise<void>) | undefined;
}

/** With the sign this far down, in pixels, letting go refreshes the content. */
const enough = 50;
/** So long the sign that it is refreshed stays at least, in milliseconds. */
const shortestRefresh = 600;

/** A list of documents, which scrolls up and down. */
export function Scroller({ children, onScroll, onRefresh }: ScrollerProps) {
  const scroller = useRef<HTMLDivElement>(null);
  const sign = useRef<HTMLDivElement>(null);

  // Not every browser remembers how far something was scrolled that was out of sight.
  const place = useRef(0);
  useLayoutEffect(() => {
    if (place.current > 0) scroller.current!.scrollTop = place.current;
  }, []);
  const follow = ({ currentTarget }: UIEvent) => {
    place.current = currentTarget.scrollTop;
    onScroll?.();
  };

  const scrollTo = useEffectEvent((top: number) => {
    scroller.current!.scrollTop = top;
    flushSync(() => onScroll?.());
  });
  useEffect(() => followRowKeys(scroller.current!, (top) => scrollTo(top)), []);
  useEffect(() => guardRows(scroller.current!), []);

  const refresh = useEffectEvent(async () => {
    await Promise.all([onRefresh!(), new Promise((end) => setTimeout(end, shortestRefresh))]);
  });
  const canRefresh = onRefresh !== undefined;
  useEffect(() => {
    if (canRefresh) return followPull(scroller.current!, sign.current!, () => refresh());
  }, [canRefresh]);
  return (
    <div className={styles.frame}>
      <div ref={sign} className={styles.sign} />
      <div ref={scroller} className={styles.scroller} onScroll={follow}>
        <RowTabIndex value={-1}>{children}</RowTabIndex>
      </div>
    </div>
  );
}

/** Shows the sign as far down as a finger pulls the content beyond its top. */
function followPull(scroller: HTMLElement, sign: HTMLElement, refresh: () => Promise<void>) {
  const listening = new AbortController();
  const { signal } = listening;
  let start: Touch | undefined;
  let pulled = 0;

  const show = (distance: number) => {
    pulled = distance;
    sign.style.setProperty("--pull", `${distance}`);
  };
  const release = async () => {
    if (start && pulled >= enough) {
      sign.dataset.refreshing = "";
      await refresh().finally(() => delete sign.dataset.refreshing);
    }
    start = undefined;
    show(0);
  };
  scroller.addEventListener(
    "touchstart",
    ({ touches }) => {
      const isAtTop = scroller.scrollTop <= 0 && touches.length === 1;
      start = isAtTop && !("refreshing" in sign.dataset) ? touches[0] : undefined;
    },
    { signal, passive: true },
  );
  scroller.addEventListener(
    "touchmove",
    (event) => {
      if (!start) return;
      const [touch] = event.touches;
      const down = touch.clientY - start.clientY;
      const isOther = down <= Math.abs(touch.clientX - start.clientX) || !event.cancelable;
      if (pulled === 0 && isOther) {
        start = undefined;
        return;
      }
      event.preventDefault();
      show(Math.min(down / 2, 1.5 * enough));
    },
    { signal, passive: false },
  );
  scroller.addEventListener("touchend", release, { signal });
  scroller.addEventListener("touchcancel", release, { signal });
  return () => listening.abort();
}
