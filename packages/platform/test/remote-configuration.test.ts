/*
 * Checks how the remote configuration is read, kept and given up, with a host that takes it from a
 * file or from an address. `start` brings up the phone and its host, opens the page and loads the
 * platform; `reload` then loads the platform again over the same host. `serve` must come before
 * `start` where an address is wanted, since its result is what the host is given.
 */
import { rmSync, writeFileSync } from "node:fs";
import { createServer, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { join } from "node:path";
import { startHost } from "@paperlon/platform/host";
import { afterEach, expect, it, vi } from "vitest";
import { openPage, type Phone, startPhone } from "../../../tools/testing/phone.ts";

let phone: Phone;
let server: Server | undefined;

afterEach(async () => {
  await phone.end();
  // `close` alone waits for open requests, and the silent server would hold its own for ever.
  server?.closeAllConnections();
  server?.close();
});

/** Starts a host whose configuration lies at an address, or else in a file of the phone. */
async function start(address?: string) {
  phone = await startPhone((options) => {
    // Only a missing address leads to the file. An empty one is kept by `??` and stands for a host
    // that nobody has set up.
    const configuration = address ?? join(options.application, "configuration.json");
    return startHost({ ...options, configuration });
  });
  openPage(phone);
  return reload();
}

/** Loads the browser's side anew, as every start of the application does. */
async function reload() {
  // Without this the import would give back the same copy of the module, with the values it
  // already holds.
  vi.resetModules();
  return (await import("@paperlon/platform")).remoteConfiguration;
}

/** Answers every request with what is given, or never. */
async function serve(text?: string): Promise<string> {
  // An empty or missing text ends the handler without an answer, and the request stays open.
  server = createServer((_request, response) => text && response.end(text));
  // Port 0 lets the system choose a free port, which `address` knows only once the server listens.
  await new Promise<void>((resolve) => server!.listen(0, "127.0.0.1", resolve));
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}/`;
}

it("has nothing to say where nobody has set it up", async () => {
  const remoteConfiguration = await start("");
  await remoteConfiguration.fetchAndActivate();
  expect(remoteConfiguration.get("app_config")).toBeUndefined();
});

it("reads a file at every start, and keeps what it read last", async () => {
  const first = await start();
  const file = join(phone.application, "configuration.json");
  // As some editors write it.
  const write = (email: string) =>
    writeFileSync(file, `\uFEFF{ "app_config": { "email": "${email}" } }`);
  write("first");
  await first.fetchAndActivate();
  write("second");
  const second = await reload();
  await second.fetchAndActivate();
  // Each copy of the module holds its own value, so the first still has the old one after the
  // second has read the new.
  expect([first, second].map((one) => one.get("app_config"))).toEqual([
    { email: "first" },
    { email: "second" },
  ]);

  // First the file is cut off, then it is gone. The reading fails both times, yet a freshly loaded
  // module still knows "second", so that value must have been kept outside the module.
  for (const damage of [() => writeFileSync(file, "[1"), () => rmSync(file)]) {
    damage();
    const later = await reload();
    await expect(later.fetchAndActivate()).rejects.toThrow();
    expect(later.get("app_config")).toEqual({ email: "second" });
  }
});

it("reads an address, and gives up one that doesn't answer", async () => {
  const remoteConfiguration = await start(await serve('{ "app_config": 1 }'));
  await remoteConfiguration.fetchAndActivate();
  expect(remoteConfiguration.get("app_config")).toBe(1);
  // `start` and `serve` are about to replace both variables, and `afterEach` would end only the
  // later pair.
  await phone.end();
  server!.close();

  const silent = await start(await serve());
  const since = performance.now();
  await expect(silent.fetchAndActivate()).rejects.toThrow();
  expect(performance.now() - since).toBeLessThan(7000);
});
