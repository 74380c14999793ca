// npm start [-- folder]: builds the application and serves it with the folder's documents.
import { createHash } from "node:crypto";
import {
  closeSync,
  existsSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from "node:fs";
import { join, resolve } from "node:path";
import { installPackages, root, run, takeLock } from "./install.mjs";

// npm runs scripts in the project's folder, and a relative path means the one it was called in.
const folder = process.argv[2] && resolve(process.env.INIT_CWD ?? ".", process.argv[2]);
if (folder && !statSync(folder, { throwIfNoEntry: false })?.isDirectory()) {
  console.error(`There is no folder ${folder}`);
  process.exit(1);
}

const application = `${root}packages/app/dist`;
/** The development flavour has test advertisements, and tells the console what it does. */
const flavor = process.env.PAPERLON_FLAVOR === "dev" ? "dev" : "prod";

const lock = takeLock();
installPackages(lock);
buildApplication();

const { register } = await import("tsx/esm/api");
register();
const { settingsFolder, startHost } = await import("../packages/platform/src/host.ts");
const storage = folder || (await writeInto(`${root}storage`, makeStorage));
closeSync(lock);
const { address, takenPort } = await writeInto(settingsFolder(), (settings) =>
  startHost({ storage, application, settings }),
);
if (takenPort) {
  console.log(`Port ${takenPort} is taken, perhaps by another Paperlon.`);
  console.log("Bookmarks and an installed Paperlon lead there, and not to this one.");
}
console.log(`Paperlon is ready: ${address}`);

/**
 * Takes a step that writes into a folder. Where the system doesn't let it, one line says so.
 * @template T
 * @param {string} folder
 * @param {(folder: string) => Promise<T>} step
 */
async function writeInto(folder, step) {
  try {
    return await step(folder);
  } catch (error) {
    const { syscall, message } = /** @type {NodeJS.ErrnoException} */ (error);
    if (!syscall) throw error;
    console.error(`Paperlon can't write into ${folder} (${message})`);
    process.exit(1);
  }
}

/**
 * Makes the folder of documents for those who name none, with a few samples to begin with.
 * @param {string} storage
 */
async function makeStorage(storage) {
  if (!existsSync(storage)) {
    const { makeSamples } = await import("../tools/samples/index.ts");
    const { whenFree } = await import("../packages/platform/src/files/when-free.ts");
    await whenFree(() => makeSamples(storage));
  }
  return storage;
}

function buildApplication() {
  const stamp = `${application}/.sources`;
  const sources = hashSources();
  if (existsSync(stamp) && readFileSync(stamp, "utf8") === sources) return;
  console.log("Building the application ...");
  rmSync(stamp, { force: true });
  removeOldParts();
  const options = [`--mode=${flavor}`, "--logLevel=warn", "--no-emptyOutDir"];
  if (run("vite", ["build", "packages/app", ...options], lock).status !== 0) {
    console.error(`The application could not be built in ${application}. Vite says why above.`);
    process.exit(1);
  }
  writeFileSync(stamp, sources);
}

/** Leaves what the last build wrote: pages that are still open load the rest of it when they need it. */
function removeOldParts() {
  const page = `${application}/index.html`;
  if (!existsSync(page)) return rmSync(application, { recursive: true, force: true });
  const written = statSync(page).mtimeMs;
  for (const name of readdirSync(`${application}/assets`)) {
    const part = `${application}/assets/${name}`;
    if (written - statSync(part).mtimeMs > 60_000) rmSync(part);
  }
}

/** One hash over all that the built application depends on. */
function hashSources() {
  const hash = createHash("sha256").update(readFileSync(`${root}package-lock.json`));
  hash.update(flavor);
  const packages = join(root, "packages");
  for (const path of readdirSync(packages, { recursive: true, encoding: "utf8" }).sort()) {
    if (/(^|[\\/])(test|dist|node_modules|\.types)([\\/]|$)/.test(path)) continue;
    const file = join(packages, path);
    if (statSync(file).isFile()) hash.update(`${path}\0`).update(readFileSync(file));
  }
  return hash.digest("hex");
}
