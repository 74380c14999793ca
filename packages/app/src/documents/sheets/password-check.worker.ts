import { PdfArgumentError, PdfDocument } from "@paperlon/engine";
import { files } from "@paperlon/platform";
import type { PasswordCheckMessage } from "./password-check.ts";

let bytes: Promise<Uint8Array | undefined>;

addEventListener("message", async ({ data }: MessageEvent<PasswordCheckMessage>) => {
  if ("path" in data) bytes = files.read(data.path).catch(() => undefined);
  else postMessage(isWrong(await bytes, data.password));
});

function isWrong(inputBytes: Uint8Array | undefined, password: string): boolean {
  if (!inputBytes) return false;
  try {
    new PdfDocument({ inputBytes, password }).dispose();
    return false;
  } catch (error) {
    return error instanceof PdfArgumentError && error.message.includes("password");
  }
}
