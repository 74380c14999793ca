/*
 * Interrupts a host while it writes, by killing it or by a limit on the size of files, and checks
 * that the file on disk is still a whole one. Each host is a process of its own, so it can die
 * without the tests.
 */
import { once } from "node:events";
import { readdirSync, readFileSync, writeFileSync } from "node:fs";
import { request } from "node:http";
import { join } from "node:path";
import { afterEach, expect, it } from "vitest";
import { type Phone, startPhone } from "../../../tools/testing/phone.ts";
import { startProcess } from "./start-process.ts";

const path = "/storage/emulated/0/a.pdf";

const phones: Phone[] = [];

afterEach(async () => {
  await Promise.all(phones.splice(0).map((phone) => phone.end()));
});

/** Starts a phone whose host is a process of its own, which `close` kills. */
async function startPhoneProcess(shell?: string): Promise<Phone> {
  const phone = await startPhone((options) => startProcess(options, { shell }));
  phones.push(phone);
  return phone;
}

it("leaves the old or the new file, whole, when the host is killed", async () => {
  const kills = Array.from({ length: 8 }, async (_, index) => {
    const phone = await startPhoneProcess();
    writeFileSync(join(phone.storage, "a.pdf"), "");
    // `sent` is the version on its way and `kept` the last one confirmed. Either may be found
    // after the kill, but no mixture.
    let [kept, sent] = [Buffer.alloc(0), Buffer.alloc(0)];
    const write = async () => {
      for (let round = 0; ; round++) {
        // Length and content differ from round to round: round 2 writes 3,000,002 bytes of value
        // 2.
        sent = Buffer.alloc(3_000_000 + round, round);
        if (!(await phone.ask(`${await phone.find(path)}`, { method: "PUT", body: sent })).ok)
          return;
        kept = sent;
        // Counts from the first finished write; the eight hosts die 20 to 230 milliseconds after
        // it.
        if (round === 0) setTimeout(() => phone.host.close(), 20 + 30 * index);
      }
    };
    await expect(write()).rejects.toThrow();
    const found = readFileSync(join(phone.storage, "a.pdf"));
    return found.equals(kept) || found.equals(sent);
  });
  expect(await Promise.all(kills)).toEqual(kills.map(() => true));
});

it("keeps the old file and says so when the disk takes no more", async () => {
  // With the signal ignored, a write beyond the limit fails instead of ending the process. The
  // limit is 2 or 4 MiB, depending on the shell.
  const phone = await startPhoneProcess("trap '' XFSZ; ulimit -f 4096;");
  writeFileSync(join(phone.storage, "a.pdf"), "old");
  const headers = { authorization: phone.authorization };
  const upload = request(await phone.find(path), { method: "PUT", headers });
  // A browser reads the answer only when it has sent everything.
  const sent = once(upload, "finish");
  const answered = once(upload, "response");
  upload.end(Buffer.alloc(50_000_000));
  await sent;
  const [answer] = await answered;
  // The host dies after this test; an open connection would tell of it.
  upload.destroy();
  expect(answer.statusCode).toBe(500);
  // The unfinished new file must be gone too.
  expect(readdirSync(phone.storage)).toEqual(["a.pdf"]);
  expect(readFileSync(join(phone.storage, "a.pdf"), "utf8")).toBe("old");
});
