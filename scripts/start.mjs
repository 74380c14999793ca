// npm start [-- folder]: builds the application and serves it with the folder's documents.
import { createHash } from "node:crypto";
import {
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from "node:fs";
import { join, resolve } from "node:path";
import { installPackages, root, run } from "./install.mjs";

const storage = process.argv[2] ? resolve(process.argv[2]) : `${root}storage`;
if (!process.argv[2]) mkdirSync(storage, { recursive: true });
if (!statSync(storage, { throwIfNoEntry: false })?.isDirectory()) {
  console.error(`There is no folder ${storage}`);
  process.exit(1);
}

installPackages();
buildApplication();

const { register } = await import("tsx/esm/api");
register();
const { startHost } = await import("../packages/platform/src/host.ts");
const address = await startHost({ storage, application: `${root}packages/app/dist` });
console.log(`Paperlon is ready: ${address}`);

function buildApplication() {
  const stamp = `${root}packages/app/dist/.sources`;
  const sources = hashSources();
  if (existsSync(stamp) && readFileSync(stamp, "utf8") === sources) return;
  console.log("Building the application ...");
  rmSync(stamp, { force: true });
  if (run("vite", ["build", "packages/app", "--logLevel=warn"]).status !== 0) process.exit(1);
  writeFileSync(stamp, sources);
}

/** One hash over all that the built application depends on. */
function hashSources() {
  const hash = createHash("sha256").update(readFileSync(`${root}package-lock.json`));
  const packages = join(root, "packages");
  for (const path of readdirSync(packages, { recursive: true, encoding: "utf8" }).sort()) {
    if (/(^|[\\/])(test|dist|node_modules|\.types)([\\/]|$)/.test(path)) continue;
    const file = join(packages, path);
    if (statSync(file).isFile()) hash.update(`${path}\0`).update(readFileSync(file));
  }
  return hash.digest("hex");
}
