import { statSync, writeFileSync } from "node:fs";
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
      answer.resume();
      resolve(answer.statusCode);
    });
    sent.on("error", reject).end();
  });
}

it("lets in the page that came through the printed address, and nobody else", async () => {
  const { host, port, origin } = new URL(phone.host.address);
  const { cookie } = phone;
  const cases: [Record<string, string>, number][] = [
    [{ cookie }, 200],
    [{ cookie: `other=1; ${cookie}`, origin }, 200],
    [{ cookie, host: `localhost:${port}`, origin: `http://localhost:${port}` }, 200],
    [{}, 403],
    [{ cookie: "paperlon=" }, 403],
    [{ cookie: `${cookie}x` }, 403],
    [{ cookie, origin: "http://example.com" }, 403],
    [{ cookie, origin: "http://127.0.0.1:1" }, 403],
    [{ cookie, origin: "null" }, 403],
    [{ cookie, host: "example.com" }, 403],
    [{ cookie, host: `example.com:${port}` }, 403],
    [{ cookie, host: host.replace(port, "1") }, 403],
    [{ cookie, "sec-fetch-site": "cross-site", "sec-fetch-dest": "document" }, 200],
    [{ cookie, "sec-fetch-site": "same-site", "sec-fetch-dest": "iframe" }, 403],
    [{ cookie, "sec-fetch-site": "same-site", "sec-fetch-dest": "image" }, 403],
  ];
  for (const path of ["/", "/settings", "/files/info?path=/storage/emulated/0/a.pdf"]) {
    for (const [headers, status] of cases) {
      const expected = status === 200 && path.startsWith("/files") ? 204 : status;
      expect([path, headers, await ask(path, headers)]).toEqual([path, headers, expected]);
    }
  }
});

it("changes the printed address into a cookie that no script can read", async () => {
  const answer = await phone.ask(phone.host.address, { headers: { cookie: "" } });
  expect(answer.headers.get("set-cookie")).toMatch(
    /^paperlon=[\w-]{43};.*HttpOnly; SameSite=Strict/,
  );
  const wrong = await phone.ask("/?key=wrong", { headers: { cookie: "" } });
  expect([wrong.status, wrong.headers.get("set-cookie")]).toEqual([403, null]);
});

it("keeps the secret for itself, and over a restart, but not the printed address", async () => {
  expect(statSync(join(phone.settings, "secret")).mode & 0o077).toBe(0);
  const { cookie } = phone;
  const { search } = new URL(phone.host.address);
  await phone.restart();
  expect((await phone.ask("/", { headers: { cookie } })).status).toBe(200);
  expect((await phone.ask(`/${search}`, { headers: { cookie: "" } })).status).toBe(403);
});
