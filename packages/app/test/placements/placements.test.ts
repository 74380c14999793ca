import { advertisements, requests } from "@paperlon/platform";
import { expect, test, vi } from "vitest";
import { placements } from "../../src/placements/placements.ts";
import { whileAway } from "../../src/placements/while-away.ts";

test("goes on when an advertisement fails", async () => {
  vi.spyOn(advertisements, "showInterstitial").mockRejectedValue(new Error("no connection"));
  await placements.show("interViewFile");
  expect(advertisements.showInterstitial).toHaveBeenCalledOnce();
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
