/**
 * Calls back once a pointer was held for a time, in milliseconds. Returns how to stop that, for when it moves
 * or leaves. Browsers tell of movements right before a frame: on a busy page the time may be over sooner.
 */
export function whenHeld(time: number, callback: () => void): () => void {
  let frame = 0;
  const timer = setTimeout(() => {
    frame = requestAnimationFrame(callback);
  }, time);
  return () => {
    clearTimeout(timer);
    cancelAnimationFrame(frame);
  };
}

/**
 * Keeps Chromium from following fingers that move on an element, except on what scrolls by itself there.
 * `touch-action` only keeps it from scrolling: it would still take the next tap, wherever that is, for the end of a
 * quick movement. Returns how to stop that.
 */
export function keepTouches(
  element: HTMLElement | null,
  scrolls = (_target: Element) => false,
): () => void {
  const keep = (event: Event) => {
    if (!scrolls(event.target as Element)) event.preventDefault();
  };
  // No other browser does that, and WebKit would ignore the tap of a finger that trembles.
  if (/Chrom/.test(navigator.userAgent)) {
    element?.addEventListener("touchmove", keep, { passive: false });
  }
  return () => element?.removeEventListener("touchmove", keep);
}

/** What a pointer did one after the other: a busy page hears of much at once. */
export function movementsOf(event: PointerEvent): readonly PointerEvent[] {
  const events = event.getCoalescedEvents?.() ?? [];
  return events.length > 0 ? events : [event];
}
