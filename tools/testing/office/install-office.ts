import { cpSync, truncateSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { fullSize, OfficePackage } from "../../../packages/platform/src/office/office-package.ts";

/** The folder with what plays LibreOffice. */
export const playedOffice = fileURLToPath(new URL(".", import.meta.url));

/** Gives a phone what plays LibreOffice, so that it doesn't fetch the real one, and tells where it lies. */
export function installOffice(settings: string): string {
  const { folder } = new OfficePackage(join(settings, "office"));
  cpSync(playedOffice, folder, { recursive: true });
  // As large as the real one, which is how that is known to be whole. It takes no room.
  const program = join(folder, "soffice.wasm");
  writeFileSync(program, "");
  truncateSync(program, fullSize);
  return folder;
}
