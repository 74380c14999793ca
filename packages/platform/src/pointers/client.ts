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

/** What a pointer did one after the other: a busy page hears of much at once. */
export function movementsOf(event: PointerEvent): readonly PointerEvent[] {
  const events = event.getCoalescedEvents?.() ?? [];
  return events.length > 0 ? events : [event];
}
