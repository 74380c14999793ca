/*
 * Checks that inLanes rejects with the first error and begins nothing afterwards: items 1 to 4
 * start together, 5 and 6 stay unbegun.
 */
import { setTimeout } from "node:timers/promises";
import { expect, test } from "vitest";
import { inLanes } from "../../src/documents/store/in-lanes.ts";

test("nothing more is begun once something has failed", async () => {
  const begun: number[] = [];
  const work = async (item: number) => {
    begun.push(item);
    await setTimeout(item);
    if (item === 1) throw new Error("The first one");
  };
  await expect(inLanes([1, 2, 3, 4, 5, 6], work)).rejects.toThrow("The first one");
  // Items 2 to 4 end within this time, which would otherwise let 5 and 6 begin.
  await setTimeout(20);
  expect(begun).toEqual([1, 2, 3, 4]);
});
