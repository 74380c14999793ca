import { requests } from "@paperlon/platform";
import { expect, test, vi } from "vitest";
import type { Advertising } from "../../src/placements/advertising.ts";
import { placements } from "../../src/placements/placements.ts";
import { whileAway } from "../../src/placements/while-away.ts";

test("goes on without a network, and when an advertisement fails", async () => {
  await placements.show("interViewFile");
  const show = vi.fn().mockRejectedValue(new Error("no connection"));
  placements.connect(
    Promise.resolve({ show, skipNextGreeting() {} } as Partial<Advertising> as Advertising),
  );
  await placements.initialize();
  await placements.show("interViewFile");
  expect(show).toHaveBeenCalledOnce();
});

test("holds notifications back until the user has returned from the outermost screen", async () => {
  const listCalls = () =>
    requests.filter(({ service }) => service === "defaultApp").map(({ call }) => call);
  await whileAway(async () => {
    await whileAway(() => Promise.reject(new Error("closed"))).catch(() => undefined);
    expect(listCalls()).toEqual(["blockNotify"]);
  });
  expect(listCalls()).toEqual(["blockNotify", "unBlockNotify"]);
});
