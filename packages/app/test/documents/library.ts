import { join } from "node:path";
import { setTaskScript, settings, storagePath } from "@paperlon/platform";
import { afterEach, beforeEach, vi } from "vitest";
import { writeInto } from "../../../../tools/testing/files.ts";
import { LocalWorker } from "../../../../tools/testing/local-worker.ts";
import { openPage, type Phone, startPhone } from "../../../../tools/testing/phone.ts";
import { documentTasks } from "../../src/documents/store/tasks.ts";
import { registry } from "../../src/state/holders.ts";

/** Gives each test a phone and an application that has just started. */
export function useLibrary() {
  let phone: Phone;
  beforeEach(async () => {
    phone = await startPhone();
    openPage(phone);
    setTaskScript(LocalWorker.serve(documentTasks));
    // The settings keep theirs for as long as this process runs.
    vi.stubGlobal(
      "BroadcastChannel",
      class {
        postMessage(): void {}
      },
    );
    await settings.load();
  });
  afterEach(async () => {
    vi.restoreAllMocks();
    registry.close();
    await phone.end();
  });
  return {
    /** The real path behind a path below the shared storage. */
    real: (path: string) => join(phone.storage, path),
    write: (path: string, data?: string | Uint8Array) => writeInto(phone.storage, path, data),
  };
}

/** Waits for something to come true, however busy the machine is. */
export const eventually = <T>(check: () => T | Promise<T>) =>
  vi.waitFor(check, { timeout: 30_000 });

export const inStorage = (path: string) => `${storagePath}/${path}`;
