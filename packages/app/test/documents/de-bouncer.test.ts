/*
 * Checks `DeBouncer` with a stubbed global `event`, whose time stamp is all that sets one tap
 * apart from another.
 */
import { afterEach, expect, test, vi } from "vitest";
import { DeBouncer } from "../../src/documents/actions/de-bouncer.ts";

afterEach(() => vi.unstubAllGlobals());

test("a second tap is known by when it was made, however late a busy page hears of it", () => {
  const shared: number[] = [];
  const tap = (timeStamp: number) => {
    vi.stubGlobal("event", { timeStamp });
    DeBouncer.run(() => shared.push(timeStamp));
  };
  // 5200 and 6900 follow 200 and 800 after a tap that ran and are dropped. 7200 runs, as it is
  // measured from 6100.
  for (const time of [5000, 5200, 6100, 6900, 7200]) tap(time);
  expect(shared).toEqual([5000, 6100, 7200]);
});
