import { readFile, rename } from "node:fs/promises";
import { join } from "node:path";
import type { FastifyInstance } from "fastify";
import { replaceFile } from "../files/write-file.ts";
import { Queue } from "../queue.ts";
import { type Change, type Settings, type StoreName, storeNames } from "./messages.ts";

/** A list of many thousand paths fits in. */
const bodyLimit = 64 * 2 ** 20;

/**
 * Keeps the settings as JSON files in a folder. Nothing of them stays in memory: another host may
 * serve the same folder.
 */
export function serveSettings(host: FastifyInstance, folder: string): void {
  const queue = new Queue();

  host.get("/settings", () =>
    queue.run(async () => {
      const stores = storeNames.map(async (name) => [name, [...(await readStore(folder, name))]]);
      return Object.fromEntries(await Promise.all(stores)) as Settings;
    }),
  );

  host.patch<{ Body: Change[] }>("/settings", { bodyLimit }, async ({ body }, reply) => {
    await queue.run(async () => {
      for (const name of storeNames) {
        const changes = body.filter(([store]) => store === name);
        if (changes.length > 0) await changeStore(folder, name, changes);
      }
    });
    return reply.code(204).send();
  });
}

async function changeStore(folder: string, name: StoreName, changes: Change[]): Promise<void> {
  const values = await readStore(folder, name);
  for (const [, key, value] of changes) {
    if (value === null) values.delete(key);
    else values.set(key, value);
  }
  await replaceFile(pathOf(folder, name), JSON.stringify(Object.fromEntries(values), null, 2));
}

async function readStore(folder: string, name: StoreName): Promise<Map<string, unknown>> {
  const path = pathOf(folder, name);
  let text: string;
  try {
    text = await readFile(path, "utf8");
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === "ENOENT") return new Map();
    throw error;
  }
  try {
    const values: unknown = JSON.parse(text);
    if (values instanceof Object && !Array.isArray(values)) return new Map(Object.entries(values));
  } catch {
    // Damaged: set aside below.
  }
  await rename(path, join(folder, `${name}-damaged-${Date.now()}.json`));
  return new Map();
}

function pathOf(folder: string, name: StoreName): string {
  return join(folder, `${name}.json`);
}
