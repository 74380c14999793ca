/*
 * Reads a file when its path arrives, then answers each password with whether the file refuses it.
 * The path must come first, since answers wait for the promise that it sets.
 */
import { files } from "@paperlon/platform";
import { findCondition } from "../store/pdf-condition.ts";
import type { PasswordCheckMessage } from "./password-check.ts";

let bytes: Promise<Uint8Array | undefined>;

addEventListener("message", async ({ data }: MessageEvent<PasswordCheckMessage>) => {
  if ("path" in data) bytes = files.read(data.path).catch(() => undefined);
  else postMessage(isWrong(await bytes, data.password));
});

function isWrong(inputBytes: Uint8Array | undefined, password: string): boolean {
  return inputBytes !== undefined && findCondition(inputBytes, password) === "protected";
}
