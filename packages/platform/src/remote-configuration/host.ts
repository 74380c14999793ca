import { readFile } from "node:fs/promises";
import { join } from "node:path";
import type { FastifyInstance } from "fastify";
import { replaceFile } from "../files/write-file.ts";
import type { Configuration } from "./messages.ts";

/** A start waits for the configuration, but no longer than this, in milliseconds. */
const patience = 5000;

type Values = Configuration["values"];

/**
 * Reads the configuration at every start of the application, from the file or the address that it
 * lies at, and keeps it in a folder for when that can't be reached. Without a source there is none.
 */
export function serveConfiguration(host: FastifyInstance, folder: string, source = ""): void {
  const kept = join(folder, "configuration.json");

  host.get("/configuration", async ({ log }, reply) => {
    if (!source) return reply.code(204).send();
    try {
      const values = parse(await read(source));
      await replaceFile(kept, JSON.stringify(values, null, 2), { mode: 0o600 });
      return { values, isFresh: true } satisfies Configuration;
    } catch (error) {
      const { message, cause = message } = error as Error;
      log.warn(`The configuration was not read: ${cause}`);
      const values = await readFile(kept, "utf8")
        .then(parse)
        .catch(() => ({}));
      return { values, isFresh: false } satisfies Configuration;
    }
  });

  // What is wrong in it is found by the application, but only whoever started the host can mend it.
  host.post<{ Body: string }>("/configuration/faults", async ({ body, log }, reply) => {
    log.warn(`The configuration has a fault: ${body}`);
    return reply.code(204).send();
  });
}

async function read(source: string): Promise<string> {
  const signal = AbortSignal.timeout(patience);
  if (!/^https?:/.test(source)) return readFile(source, { encoding: "utf8", signal });
  const answer = await fetch(source, { signal });
  if (!answer.ok) throw new Error(`The answer was ${answer.status}`);
  return answer.text();
}

function parse(text: string): Values {
  // Some editors begin a file with a mark.
  const values: unknown = JSON.parse(text.replace(/^\uFEFF/, ""));
  if (values instanceof Object && !Array.isArray(values)) return values as Values;
  throw new Error("It is no JSON object");
}
