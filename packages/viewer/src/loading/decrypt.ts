import { TaskRunner } from "@paperlon/platform";
import type { viewerTasks } from "../tasks.ts";

export interface DecryptionRequest {
  readonly file: Blob;
  readonly password: string;
}

const tasks = new TaskRunner<typeof viewerTasks>();

/** Writes a file anew without its password, and without holding up the page. */
export function decrypt(
  request: DecryptionRequest,
  signal?: AbortSignal,
): Promise<Uint8Array<ArrayBuffer>> {
  return tasks.run("removePassword", request, { signal });
}
