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
