import { spawn } from "node:child_process";
import { once } from "node:events";
import { createInterface } from "node:readline";
import { fileURLToPath } from "node:url";
import type { Host, HostOptions } from "@paperlon/platform/host";

interface ProcessOptions {
  /** What a shell does first. */
  readonly shell?: string | undefined;
  /** Gets the lines that the host prints. */
  readonly output?: string[];
}

/** Starts a host in a process of its own, which `close` kills. */
export async function startProcess(
  options: HostOptions,
  { shell = "", output = [] }: ProcessOptions = {},
): Promise<Host> {
  const program = fileURLToPath(new URL("host-process.ts", import.meta.url));
  const command = [process.execPath, "--import", "tsx", program, JSON.stringify(options)];
  const child = spawn("sh", ["-c", `${shell} exec "$@"`, "sh", ...command], {
    stdio: ["ignore", "pipe", "inherit"],
  });
  const lines = createInterface(child.stdout);
  lines.on("line", (line) => output.push(line));
  const [address] = await once(lines, "line");
  return {
    address,
    async close() {
      if (child.exitCode === null && child.kill("SIGKILL")) await once(child, "exit");
    },
  };
}
