import { renameSync, statSync, writeFileSync } from "node:fs";
import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { setTimeout } from "node:timers/promises";
import type { FastifyInstance } from "fastify";
import { whenFree } from "../files/when-free.ts";
import { replaceFile } from "../files/write-file.ts";
import { Queue } from "../queue.ts";
import { runAlone } from "../run-alone.ts";
import { applyChange, type Change, damageMark, type Settings, storeNames } from "./messages.ts";

/** A list of many thousand paths fits in. */
const bodyLimit = 64 * 2 ** 20;

/** How long to leave a store to another host that writes it, in milliseconds. */
const pause = 20;

/**
 * Keeps the settings as JSON files, those that all served folders have in common above the others.
 * Nothing of them stays in memory: another host may serve the same folder.
 */
export function serveSettings(host: FastifyInstance, folder: string, commonFolder: string): void {
  const queue = new Queue();
  const stores = storeNames.map((name) => ({
    name,
    path: join(name === "common" ? commonFolder : folder, `${name}.json`),
  }));

  host.get("/settings", () =>
    queue.run(async () => {
      const entries = stores.map(async ({ name, path }) => [name, [...(await read(path)).values]]);
      return Object.fromEntries(await Promise.all(entries)) as Settings;
    }),
  );

  host.patch<{ Body: Change[] }>("/settings", { bodyLimit }, async ({ body }, reply) => {
    await queue.run(async () => {
      for (const { name, path } of stores) {
        const changes = body.filter(({ store }) => store === name);
        while (changes.length > 0 && !(await write(path, changes))) await setTimeout(pause);
      }
    });
    return reply.code(204).send();
  });

  // Nothing is written any more once the host has closed.
  host.addHook("onClose", () => queue.run(async () => undefined));
}

/** What a store held, and what tells its file from later ones. */
interface Reading {
  readonly values: Map<string, unknown>;
  readonly version: string;
}

async function read(path: string): Promise<Reading> {
  const version = versionOf(path);
  let text: string;
  try {
    text = await whenFree(() => readFile(path, "utf8"));
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== "ENOENT") throw error;
    return { values: new Map(), version };
  }
  try {
    const values: unknown = JSON.parse(text);
    if (values instanceof Object && !Array.isArray(values)) {
      return { values: new Map(Object.entries(values)), version };
    }
  } catch {
    // Damaged: set aside below.
  }
  const aside = path.replace(/\.json$/, `-damaged-${Date.now()}.json`);
  const setAside = () => {
    renameSync(path, aside);
    writeFileSync(path, JSON.stringify({ [damageMark]: true }));
  };
  const isAside = await whenFree(() => changeFile(path, version, setAside));
  if (isAside) console.warn(`Settings were damaged and begin anew. The old file is kept: ${aside}`);
  return read(path);
}

/** False when another host was first: its values are to be read then. */
async function write(path: string, changes: readonly Change[]): Promise<boolean> {
  const { values, version } = await read(path);
  for (const change of changes) applyChange(values, change);
  const text = JSON.stringify(Object.fromEntries(values), null, 2);
  let isFirst = false;
  await replaceFile(path, text, {
    commit: (replace) => {
      isFirst = changeFile(path, version, replace);
    },
  });
  return isFirst;
}

/** Takes a step unless the file is another by now, or another host is taking one. */
function changeFile(path: string, version: string, step: () => void): boolean {
  return runAlone(`${path}.lock`, () => {
    const isSame = versionOf(path) === version;
    if (isSame) step();
    return isSame;
  });
}

function versionOf(path: string): string {
  const info = statSync(path, { bigint: true, throwIfNoEntry: false });
  return info ? `${info.ino} ${info.mtimeNs} ${info.size}` : "";
}
