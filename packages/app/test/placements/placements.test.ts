/*
 * Drives the start of the advertising with stubs in place of a network, and nested screens with
 * whileAway, to see that neither a missing, late or failing network nor a failing screen holds the
 * app up. The advertising state outlives a single test, so it is emptied after each one.
 */
import { recordedCalls } from "@paperlon/platform";
import { afterEach, expect, test, vi } from "vitest";
import { type Advertising, advertising } from "../../src/placements/advertising.ts";
import { placements } from "../../src/placements/placements.ts";
import { whileAway } from "../../src/placements/while-away.ts";

const network = { skipNextGreeting() {} } as Partial<Advertising> as Advertising;

afterEach(() => {
  vi.useRealTimers();
  advertising.update(undefined);
});

test("goes on without a network, and when an advertisement fails", async () => {
  await placements.show("interViewFile");
  const show = vi.fn().mockRejectedValue(new Error("no connection"));
  placements.connect(Promise.resolve(async () => ({ ...network, show })));
  await placements.initialize();
  await placements.show("interViewFile");
  expect(show).toHaveBeenCalledOnce();
});

// The start waits 3 seconds for the preparation. Ready after 2.9, the question is asked and its 60
// seconds are waited for, which makes 62.9; ready after 3.1, it comes too late and the start has
// ended at 3.
test.each([
  {
    name: "waits for what the user is asked",
    preparing: 2.9,
    asking: 60,
    seconds: 62.9,
    has: true,
  },
  { name: "goes on without what is late", preparing: 3.1, asking: 60, seconds: 3, has: false },
])("the start $name", async ({ preparing, asking, seconds, has }) => {
  // Has to come first, as each call of wait below sets its timer at once.
  vi.useFakeTimers();
  const wait = (time: number) => new Promise((resolve) => setTimeout(resolve, time * 1_000));
  const ask = vi.fn(() => wait(asking).then(() => network));
  placements.connect(wait(preparing).then(() => ask));
  const onEnd = vi.fn();
  void placements.initialize().then(onEnd);
  await vi.advanceTimersByTimeAsync(seconds * 1_000 - 1);
  expect(onEnd).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(onEnd).toHaveBeenCalledOnce();
  // Whoever is at work by then isn't asked any more.
  await vi.advanceTimersByTimeAsync(100_000);
  expect(ask).toHaveBeenCalledTimes(has ? 1 : 0);
  expect(advertising.state).toBe(has ? network : undefined);
});

test("holds notifications back until the user has returned from the outermost screen", async () => {
  const listCalls = () =>
    recordedCalls.filter(({ service }) => service === "defaultApp").map(({ call }) => call);
  await whileAway(async () => {
    // The inner screen fails, and its end must not unblock anything while the outer one is open.
    await whileAway(() => Promise.reject(new Error("closed"))).catch(() => undefined);
    expect(listCalls()).toEqual(["blockNotify"]);
  });
  expect(listCalls()).toEqual(["blockNotify", "unBlockNotify"]);
});
