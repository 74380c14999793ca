import { type RefObject, useEffect } from "react";

/**
 * Keeps the browser from all touches of an element on which people draw or drag. `keepTouches()` leaves it taps, and
 * fingers that rest, for which it opens its menu.
 */
export function useOwnTouches(ref: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    const element = ref.current!;
    const keep = (event: Event) => event.preventDefault();
    element.addEventListener("touchstart", keep, { passive: false });
    return () => element.removeEventListener("touchstart", keep);
  }, [ref]);
}
