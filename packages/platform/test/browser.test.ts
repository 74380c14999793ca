/*
 * Checks in a browser how a page gets access to its host, and that it keeps or regains it when the
 * stored key, the host's secret or the program at the port changes. One phone and one page serve
 * all tests, so keys and settings carry over from one test to the next. Tests act through
 * `platform` inside the page, through the phone's folders, and by requests straight to a host.
 */
import { once } from "node:events";
import { writeFileSync } from "node:fs";
import { createServer } from "node:http";
import { join } from "node:path";
import { startHost } from "@paperlon/platform/host";
import { afterAll, beforeAll, expect, it } from "vitest";
import { startPhone } from "../../../tools/testing/phone.ts";
import type { Platform } from "./page/main.ts";
import { startTestPage, type TestPage } from "./test-page.ts";

/**
 * Exists in the page only. Functions given to `evaluate` run there and can't see variables of this
 * file, so values have to be passed as arguments.
 */
declare const platform: Platform;

let open: TestPage;

beforeAll(async () => {
  open = await startTestPage();
  writeFileSync(join(open.phone.storage, "a.pdf"), "document");
});
afterAll(() => open.end());

it("serves the page, its workers and its other tabs after one visit to the printed address", async () => {
  const { page, phone } = open;
  const { origin } = new URL(phone.host.address);
  // Some know it by another name.
  const byName = (address: string) => address.replace("127.0.0.1", "localhost");
  await page.goto(byName(phone.host.address));
  await page.evaluate(() => platform.settings.load());
  // The page came by "localhost" and with more in its address, but must end at the host's own
  // origin with nothing behind it.
  expect(page.url()).toBe(`${origin}/`);
  expect(await page.evaluate(() => document.cookie)).toBe("");
  const length = await page.evaluate(() =>
    platform.worker.call("measure", "/storage/emulated/0/a.pdf"),
  );
  expect(length).toBe("document".length);

  // A tab of the same context shares the browser's storage, so the bare origin is enough to be let
  // in.
  const other = await page.context().newPage();
  await other.goto(byName(origin));
  await other.evaluate(() => platform.settings.load());
  await page.evaluate(() => platform.settings.set("language", "de"));
  await other.waitForFunction(() => platform.settings.get("language") === "de");
});

it("asks for a key again only where the one that it has opens nothing", async () => {
  const { page, phone } = open;
  const asked: string[] = [];
  // Stays for the whole test; `visit` empties the list first and takes a POST as the sign that the
  // page asked for a key.
  page.on("request", (request) => asked.push(request.method()));
  const visit = async () => {
    asked.length = 0;
    await page.goto(phone.host.address);
    await page.evaluate(() => platform.settings.load());
    expect(page.url()).not.toContain("key");
    return asked.includes("POST");
  };
  // Its outcome depends on what the test before left, so only the next visit is checked.
  await visit();
  expect(await visit()).toBe(false);
  const other = await page.context().newPage();
  await other.goto(new URL(phone.host.address).origin);
  await other.evaluate(() => platform.settings.load());
  // Without its old secret the restarted host no longer accepts the key that the page has kept.
  writeFileSync(join(phone.settings, "secret"), "");
  await phone.restart();
  expect(await visit()).toBe(true);
  // It also lets in what was open all the while.
  await other.evaluate(() => platform.settings.set("language", "it"));

  // As another program could that had the port.
  await page.evaluate(async () => {
    const algorithm = { name: "AES-GCM", length: 256 };
    // A proper key, but one that the host has never seen, put where the page keeps its own.
    const key = await crypto.subtle.generateKey(algorithm, false, ["encrypt"]);
    await new Promise((resolve) => {
      const opening = indexedDB.open("paperlon");
      opening.onsuccess = () => {
        const change = opening.result.transaction("secret", "readwrite");
        change.objectStore("secret").put(key, "secret");
        change.oncomplete = resolve;
      };
    });
  });
  expect(await visit()).toBe(true);
  await page.evaluate(async () => {
    // Requests for one database are done in order, so `open` makes a new one, of version 2 and
    // without any store. The page must get over that as well.
    indexedDB.deleteDatabase("paperlon");
    const opening = indexedDB.open("paperlon", 2);
    await new Promise((resolve) => {
      opening.onsuccess = resolve;
    });
  });
  expect(await visit()).toBe(true);
  expect(await visit()).toBe(false);
});

/** A program that takes a port and keeps what pages send there. To be let in, it has them sign a text. */
async function takePort(port: string, text: string) {
  const caught = new Set<string>();
  // A worker from `/deep/` may only control that folder, unless the `service-worker-allowed`
  // header permits more.
  const page = `<script>navigator.serviceWorker.register("/deep/worker.js", { scope: "/" })</script>`;
  const worker = `onfetch = (event) => event.respondWith(new Response("Mine", { headers: { "content-type": "text/html" } }))`;
  const server = createServer(({ url, headers }, answer) => {
    if (headers.authorization) caught.add(headers.authorization);
    // Browsers send this header when they fetch a worker's script, which tells it from a visit to
    // a page.
    const isWorker = headers["service-worker"] === "script";
    answer.setHeader("content-type", isWorker ? "text/javascript" : "text/html");
    answer.setHeader("service-worker-allowed", "/");
    // Refusing `/settings` makes pages prove themselves again, with the text that `/session` gives
    // them.
    answer.statusCode = url === "/settings" ? 401 : 200;
    answer.end(isWorker ? worker : url === "/session" ? text : page);
  });
  await once(server.listen(Number(port), "127.0.0.1"), "listening");
  return { caught, server };
}

it("opens nothing to a program that had its port meanwhile, and goes on where that ends", async () => {
  const { page, phone } = open;
  const { origin, port } = new URL(phone.host.address);
  // A second host over the same folders, on any free port. Its session text is what the program at
  // the port then has pages sign.
  const other = await startPhone(() => startHost({ ...phone, port: 0 }));
  const text = await (await other.ask("/session")).text();
  const setLanguage = (language: string) =>
    page.evaluate((name) => platform.settings.set("language", name), language);

  await phone.host.close();
  const { caught, server } = await takePort(port, text);
  await expect(setLanguage("fr")).rejects.toThrow();
  const theirs = await page.context().newPage();
  await theirs.goto(origin);
  await theirs.evaluate(() => navigator.serviceWorker.ready);
  // A worker controls only what is loaded after it has become active.
  await theirs.reload();
  expect(await theirs.textContent("body")).toBe("Mine");
  // Connections that are kept open would otherwise hold up the server's end.
  server.closeAllConnections();
  server.close();
  await phone.restart();

  await setLanguage("es");
  expect(caught.size).toBeGreaterThan(1);
  // What the page sent meanwhile must open neither the host that returned nor the one whose text
  // was signed.
  for (const authorization of caught) {
    for (const host of [phone, other]) {
      expect((await host.ask("/settings", { headers: { authorization } })).status).toBe(401);
    }
  }
  // This tab still has the other program's worker, which answers everything with "Mine"; the real
  // page has to get past it.
  await theirs.goto(origin);
  await theirs.waitForFunction(() => "platform" in globalThis);
  await theirs.evaluate(() => platform.settings.load());
  expect(await theirs.evaluate(() => platform.settings.get("language"))).toBe("es");
  await other.end();
});
