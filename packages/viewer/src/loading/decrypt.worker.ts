/*
 * Answers each message with the bytes of the file without its password, or with the caught error.
 */
import type { DecryptionAnswer, DecryptionRequest } from "./decrypt.ts";
import { removePassword } from "./remove-password.ts";

addEventListener("message", async ({ data }: MessageEvent<DecryptionRequest>) => {
  try {
    const bytes = await removePassword(data);
    // Transferring the buffer avoids a copy and leaves it empty here.
    answer({ bytes }, [bytes.buffer]);
  } catch (error) {
    answer({ error });
  }
});

function answer(message: DecryptionAnswer, transfer: Transferable[] = []): void {
  postMessage(message, { transfer });
}
