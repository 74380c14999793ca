import type { TaskContext } from "@paperlon/platform";
import type { DecryptionRequest } from "./loading/decrypt.ts";
import { removePassword } from "./loading/remove-password.ts";

/** What the viewer has done off the page's thread: the application's script for tasks serves it. */
export const viewerTasks = {
  async removePassword(request: DecryptionRequest, { transfer }: TaskContext) {
    const bytes = await removePassword(request);
    transfer(bytes.buffer);
    return bytes;
  },
};
