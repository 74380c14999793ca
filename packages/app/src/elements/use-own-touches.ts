import { type RefObject, useEffect } from "react";

/**
 * Keeps the browser from taking an element's touches for scrolling. After a quick movement it would
 * take the next tap, wherever that is, for the end of that.
 */
export function useOwnTouches(ref: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    const element = ref.current!;
    const keep = (event: Event) => event.preventDefault();
    element.addEventListener("touchstart", keep, { passive: false });
    return () => element.removeEventListener("touchstart", keep);
  }, [ref]);
}
