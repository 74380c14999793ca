import type { CDPSession } from "playwright-core";

export type Touch = (
  type: "touchStart" | "touchMove" | "touchEnd",
  ...places: (readonly [x: number, y: number])[]
) => Promise<unknown>;

/**
 * Lays fingers on a page, moves and lifts them. `timestamp`: when all of it happened, in seconds, if the page is
 * to hear of it late.
 */
export function fingersOn(input: CDPSession, timestamp?: number): Touch {
  return (type, ...places) => {
    const touchPoints = places.map(([x, y], id) => ({ x, y, id }));
    return input.send("Input.dispatchTouchEvent", { type, touchPoints, timestamp });
  };
}
