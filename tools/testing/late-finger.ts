import type { Page } from "playwright-core";

/**
 * Has the next finger on a page move down, and the page hear of it as a busy one does: no sooner than with the
 * first frame after a time, in milliseconds. What is returned waits for that.
 */
export async function moveLate(
  page: Page,
  distance: number,
  time: number,
): Promise<() => Promise<void>> {
  const state = await page.evaluateHandle(
    ([distance, time]) => {
      const { requestAnimationFrame } = window;
      const tell = ({ target, pointerId, pointerType, clientX, clientY }: PointerEvent) => {
        const place = { clientX, clientY: clientY + distance, buttons: 1, bubbles: true };
        const move = new PointerEvent("pointermove", { pointerId, pointerType, ...place });
        target!.dispatchEvent(move);
      };
      const heard = new Promise<void>((resolve) => {
        const follow = (down: PointerEvent) => {
          window.requestAnimationFrame = (callback) =>
            requestAnimationFrame((now) => {
              if (performance.now() - down.timeStamp >= time) {
                window.requestAnimationFrame = requestAnimationFrame;
                tell(down);
                requestAnimationFrame(() => resolve());
              }
              callback(now);
            });
          // Should nothing else want one.
          setTimeout(() => window.requestAnimationFrame(() => undefined), 2 * time);
        };
        addEventListener("pointerdown", follow, { once: true, capture: true });
      });
      return { heard };
    },
    [distance, time],
  );
  return () => state.evaluate(({ heard }) => heard);
}

/**
 * Follows the next finger on a page, until what is returned has it go on through places, in a third of a second from one
 * to the next. The page hears of all at once, as a busy one does. Gives when that ended, in seconds.
 */
export async function moveAtOnce(
  page: Page,
): Promise<(...places: [x: number, y: number][]) => Promise<number>> {
  const state = await page.evaluateHandle(() => {
    const down = new Promise<PointerEvent>((resolve) => {
      addEventListener("pointerdown", resolve, { once: true, capture: true });
    });
    return { down };
  });
  return (...places) =>
    state.evaluate(async ({ down }, places) => {
      const { target, pointerId, pointerType } = await down;
      const finger = { pointerId, pointerType, buttons: 1, bubbles: true };
      const coalescedEvents: PointerEvent[] = [];
      for (const [clientX, clientY] of places) {
        await new Promise((resolve) => setTimeout(resolve, 333));
        coalescedEvents.push(new PointerEvent("pointermove", { ...finger, clientX, clientY }));
      }
      const [clientX, clientY] = places[places.length - 1];
      const place = { clientX, clientY, coalescedEvents };
      const all = new PointerEvent("pointermove", { ...finger, ...place });
      target!.dispatchEvent(all);
      return (performance.timeOrigin + all.timeStamp) / 1000;
    }, places);
}
