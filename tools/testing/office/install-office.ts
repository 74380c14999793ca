import { cpSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { OfficePackage } from "../../../packages/platform/src/office/office-package.ts";

/** The folder with what plays LibreOffice. */
export const playedOffice = fileURLToPath(new URL(".", import.meta.url));

/** Gives a phone what plays LibreOffice, so that it doesn't fetch the real one. */
export function installOffice(settings: string): void {
  cpSync(playedOffice, new OfficePackage(join(settings, "office")).folder, { recursive: true });
}
