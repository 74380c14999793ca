import type { Locator } from "playwright-core";

/**
 * Waits until people see an element where it stays, and gives that place. What opens or closes moves others only with
 * the next frame, and on a busy machine that is late.
 */
export async function untilSeen(element: Locator) {
  await element.evaluate(
    () =>
      new Promise((resolve) => {
        // What follows from the sizes of the first frame is there with the second.
        requestAnimationFrame(() => requestAnimationFrame(() => setTimeout(resolve)));
      }),
  );
  return (await element.boundingBox())!;
}
