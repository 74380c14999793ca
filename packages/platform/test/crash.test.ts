import { spawn } from "node:child_process";
import { once } from "node:events";
import { readdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { createInterface } from "node:readline";
import { fileURLToPath } from "node:url";
import type { Host, HostOptions } from "@paperlon/platform/host";
import { expect, it } from "vitest";
import { startPhone } from "./phone.ts";

const target = "/files?path=/storage/emulated/0/a.pdf";

/** Starts a host in a process of its own, which `close` kills. */
async function startProcess(options: HostOptions, shell = ""): Promise<Host> {
  const program = fileURLToPath(new URL("host-process.ts", import.meta.url));
  const command = [process.execPath, "--import", "tsx", program, JSON.stringify(options)];
  const child = spawn("sh", ["-c", `${shell} exec "$@"`, "sh", ...command], {
    stdio: ["ignore", "pipe", "inherit"],
  });
  const [address] = await once(createInterface(child.stdout), "line");
  return {
    address,
    async close() {
      if (child.exitCode === null && child.kill("SIGKILL")) await once(child, "exit");
    },
  };
}

it("leaves the old or the new file, whole, when the host is killed", async () => {
  const kills = Array.from({ length: 8 }, async (_, index) => {
    const phone = await startPhone(startProcess);
    let [kept, sent] = [Buffer.alloc(0), Buffer.alloc(0)];
    const write = async () => {
      for (let round = 0; ; round++) {
        sent = Buffer.alloc(3_000_000 + round, round);
        if (!(await phone.ask(target, { method: "PUT", body: sent })).ok) return;
        kept = sent;
        if (round === 0) setTimeout(() => phone.host.close(), 20 + 30 * index);
      }
    };
    await expect(write()).rejects.toThrow();
    const found = readFileSync(join(phone.storage, "a.pdf"));
    const isWhole = found.equals(kept) || found.equals(sent);
    await phone.end();
    return isWhole;
  });
  expect(await Promise.all(kills)).toEqual(kills.map(() => true));
}, 60_000);

it("keeps the old file and says so when the disk takes no more", async () => {
  const phone = await startPhone((options) =>
    startProcess(options, "trap '' XFSZ; ulimit -f 4096;"),
  );
  writeFileSync(join(phone.storage, "a.pdf"), "old");
  const answer = await phone.ask(target, { method: "PUT", body: Buffer.alloc(50_000_000) });
  expect(answer.status).toBe(500);
  expect(readdirSync(phone.storage)).toEqual(["a.pdf"]);
  expect(readFileSync(join(phone.storage, "a.pdf"), "utf8")).toBe("old");
  await phone.end();
}, 60_000);
