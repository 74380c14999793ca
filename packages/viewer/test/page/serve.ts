// tsx serve.ts <folder>: shows the folder's PDF files, each named by its path after "?file=".
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { type Host, startHost } from "@paperlon/platform/host";
import { build } from "vite";

/** Builds the viewer's page and serves it with the files of a folder. */
export async function servePage(storage: string): Promise<Host> {
  const folder = await mkdtemp(join(tmpdir(), "paperlon-viewer-"));
  const application = join(folder, "page");
  const root = fileURLToPath(new URL(".", import.meta.url));
  const output = { outDir: application, emptyOutDir: true, target: "es2023" };
  await build({ root, configFile: false, logLevel: "error", build: output });
  const host = await startHost({
    storage,
    application,
    settings: join(folder, "settings"),
    port: 0,
  });
  const close = async () => {
    await host.close();
    await rm(folder, { recursive: true });
  };
  return { address: host.address, close };
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  console.log((await servePage(process.argv[2])).address);
}
