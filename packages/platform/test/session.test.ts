/*
 * Checks whom the host lets in, how its secret is kept and renewed, and what browsers may store.
 * `ask` sends a bare request with just the headers given and returns the status, while `phone.ask`
 * brings the phone's current authorization unless a test gives another. The tests share one phone,
 * and some restart its host, so the authorization has to be taken from the phone anew in each
 * test.
 */
import { readFileSync, statSync, writeFileSync } from "node:fs";
import { request } from "node:http";
import { join } from "node:path";
import { afterAll, beforeAll, expect, it } from "vitest";
import { type Phone, startPhone } from "../../../tools/testing/phone.ts";

let phone: Phone;

beforeAll(async () => {
  phone = await startPhone();
  writeFileSync(join(phone.application, "index.html"), "<h1>Paperlon</h1>");
});
afterAll(() => phone.end());

/** `fetch` refuses to send another Host. */
function ask(path: string, headers: Record<string, string>): Promise<number | undefined> {
  return new Promise((resolve, reject) => {
    const { origin } = new URL(phone.host.address);
    const sent = request(`${origin}${path}`, { headers }, (answer) => {
      // The body isn't needed, but unless it is read the answer never ends and holds its
      // connection.
      answer.resume();
      resolve(answer.statusCode);
    });
    sent.on("error", reject).end();
  });
}

it("gives documents and settings to its own page alone", async () => {
  const { host, port } = new URL(phone.host.address);
  const { authorization } = phone;
  // Each case pairs headers with the status that `/settings` gives. A missing or wrong
  // authorization gets 401, a foreign host or origin 403 even with the right one, and the name
  // localhost is led elsewhere with 302.
  const cases: [Record<string, string>, number][] = [
    [{ authorization }, 200],
    [{ authorization, host: `localhost:${port}`, origin: `http://localhost:${port}` }, 302],
    [{}, 401],
    [{ authorization: "Bearer " }, 401],
    [{ authorization: `${authorization}x` }, 401],
    [{ authorization, origin: "http://example.com" }, 403],
    [{ authorization, origin: "http://127.0.0.1:1" }, 403],
    [{ authorization, origin: "null" }, 403],
    [{ authorization, host: "example.com" }, 403],
    [{ authorization, host: `example.com:${port}` }, 403],
    [{ authorization, host: host.replace(port, "1") }, 403],
    [{ authorization, "sec-fetch-site": "cross-site", "sec-fetch-dest": "document" }, 200],
    [{ authorization, "sec-fetch-site": "same-site", "sec-fetch-dest": "iframe" }, 403],
    [{ authorization, "sec-fetch-site": "same-site", "sec-fetch-dest": "image" }, 403],
  ];
  // The application itself needs no secret, and holds none.
  const statuses = {
    "/": { 401: 200 },
    "/settings": {},
    "/files/info?path=/storage/emulated/0/a.pdf": { 200: 204 },
  };
  for (const [path, others] of Object.entries(statuses)) {
    for (const [headers, status] of cases) {
      // A path names only the statuses in which it differs. At "/" a 401 becomes 200, but 302 and
      // 403 stay.
      const expected = (others as Record<number, number>)[status] ?? status;
      // Path and headers are compared along with the status, so that a failure names its case.
      expect([path, headers, await ask(path, headers)]).toEqual([path, headers, expected]);
    }
  }
});

it("leads whoever comes to an address that isn't there to the application", async () => {
  // A browser that opens an address is led on, but a script gets a 404, as a page in its place
  // couldn't run.
  expect(await ask("/documents", { "sec-fetch-dest": "document" })).toBe(302);
  expect(await ask("/late-screens.js", { "sec-fetch-dest": "script" })).toBe(404);
});

it("keeps its secret to itself, and ends what it let in with its end", async () => {
  // The mask picks the rights of the group and of all others, and none of them may be set.
  expect(statSync(join(phone.settings, "secret")).mode & 0o077).toBe(0);
  const { authorization } = phone;
  // The key in the address is not the authorization itself. It opens a session at `/session` and
  // is refused by `/settings`.
  const pass = `Bearer ${new URL(phone.host.address).searchParams.get("key")}`;
  const enter = async () =>
    (await phone.ask("/session", { method: "POST", headers: { authorization: pass } })).status;
  expect((await phone.ask("/settings", { headers: { authorization: pass } })).status).toBe(401);
  expect(await enter()).toBe(200);
  // A restart makes both the old authorization and the old key worthless, while the phone goes on
  // with a new one.
  await phone.restart();
  expect((await phone.ask("/settings")).status).toBe(200);
  expect((await phone.ask("/settings", { headers: { authorization } })).status).toBe(401);
  expect(await enter()).toBe(401);
});

it("replaces a secret that is missing or damaged", async () => {
  // One secret is empty and one is 43 characters long. After the restart neither lets anyone in,
  // and the file holds a new one of 86.
  for (const damaged of ["", "x".repeat(43)]) {
    writeFileSync(join(phone.settings, "secret"), damaged);
    await phone.restart();
    const headers = { authorization: `Bearer ${damaged}` };
    expect((await phone.ask("/settings", { headers })).status).toBe(401);
    expect(readFileSync(join(phone.settings, "secret"), "utf8")).toHaveLength(86);
  }
});

it("has browsers keep the application alone on the disk", async () => {
  // A missing header counts as kept too, since only `no-store` forbids it.
  const isKept = async (path: string) =>
    (await phone.ask(path)).headers.get("cache-control") !== "no-store";
  const paths = ["/", "/session", "/settings", "/files/walk?path=/storage/emulated/0"];
  expect(await Promise.all(paths.map(isKept))).toEqual([true, false, false, false]);
});
