import { spawnSync } from "node:child_process";
import { existsSync, openSync, readdirSync, readFileSync, rmSync } from "node:fs";
import { fileURLToPath } from "node:url";

export const root = fileURLToPath(new URL("..", import.meta.url));

// npm writes this list last, so it is there only after an install that went through.
const installedList = `${root}node_modules/.package-lock.json`;

/**
 * Waits until no other process installs or builds here, and gives the file that keeps the next one
 * waiting. The system unlocks it once nobody has it open, neither we nor a command that outlived us.
 */
export function takeLock() {
  // macOS locks a file that is opened with this flag, Linux has a command for it.
  const flag = process.platform === "darwin" ? 0x20 : "r";
  const file = openSync(fileURLToPath(import.meta.url), flag);
  /** @param {string[]} options */
  const flock = (...options) =>
    spawnSync("flock", [...options, "3"], { stdio: ["ignore", "ignore", "ignore", file] });
  if (flock("-n").status === 1) {
    console.log("Waiting for another start, which installs or builds ...");
    flock();
  }
  return file;
}

/**
 * Installs the packages of the lock file unless they are all there. Those that only developers need
 * come with the first tests, and then stay.
 * @param {number} lock
 * @param {{ forTests?: boolean }} [options]
 */
export function installPackages(lock, { forTests = false } = {}) {
  checkNode();
  const withTools = forTests || Object.values(readPackages(installedList)).some(({ dev }) => dev);
  if (isInstalled(withTools)) return;
  const hasApplication = isInstalled(false);
  const size = (hasApplication ? 0 : 200) + (withTools ? 70 : 0);
  console.log(`Installing packages (up to ${size} MB) ...`);
  // An application that runs meanwhile keeps its packages where only tools are added.
  const command = hasApplication ? ["install", "--no-save"] : ["ci"];
  rmSync(installedList, { force: true });
  const kinds = withTools ? "--include=dev" : "--omit=dev";
  const options = [kinds, "--no-audit", "--no-fund", "--loglevel=error"];
  const { status } = run("npm", [...command, ...options], lock);
  // Without a network some versions of npm report success, and a fault of their own.
  if (status !== 0 || !isInstalled(withTools)) {
    console.error(
      "The packages could not be installed: npm says why above, or there is no network.",
    );
    process.exit(1);
  }
  removeSpareFonts();
}

/** For other versions npm leaves out a part of Vite, and the build would fail. */
function checkNode() {
  const { node } = process.versions;
  const [major, minor] = node.split(".").map(Number);
  /** @type {Record<number, number>} */
  const oldest = { 20: 19, 22: 12 };
  if (major > 22 || minor >= oldest[major]) return;
  console.error(`Paperlon needs Node.js 20.19, or 22.12 or later, and this is ${node}.`);
  process.exit(1);
}

/** Each of the large fonts comes in up to seven weights. Documents are shown with one of them. */
function removeSpareFonts() {
  const folder = `${root}node_modules/@embedpdf`;
  if (!existsSync(folder)) return;
  for (const name of readdirSync(folder, { recursive: true, encoding: "utf8" })) {
    if (/(?<!-Regular)\.otf$/.test(name)) rmSync(`${folder}/${name}`);
  }
}

/** @param {boolean} withTools */
function isInstalled(withTools) {
  const installed = readPackages(installedList);
  const { header } = /** @type {any} */ (process.report.getReport());
  const libc = header.glibcVersionRuntime ? "glibc" : "musl";
  const system = Object.entries({ os: process.platform, cpu: process.arch, libc });
  return Object.entries(readPackages(`${root}package-lock.json`)).every(([path, entry]) => {
    // The project's own packages have none.
    if (!entry.integrity) return true;
    if (entry.dev && !withTools) return true;
    const found = installed[path];
    if (found) return found.integrity === entry.integrity && existsSync(`${root}${path}`);
    // npm leaves out optional packages for other systems, but also those that it could not fetch.
    return entry.optional && system.some(([key, value]) => entry[key]?.includes(value) === false);
  });
}

/**
 * @param {string} file
 * @returns {Record<string, Record<string, any>>}
 */
function readPackages(file) {
  try {
    return JSON.parse(readFileSync(file, "utf8")).packages;
  } catch {
    return {};
  }
}

/**
 * Runs a command in the project's folder, its output on ours.
 * @param {string} command
 * @param {string[]} args
 * @param {number} [lock] what it keeps locked as long as it runs
 */
export function run(command, args, lock) {
  // On Windows npm is a script, which only a shell starts, and which fails when its name is quoted.
  const shell = process.platform === "win32";
  const quote = (/** @type {string} */ part) => (/^[\w.=/-]+$/.test(part) ? part : `"${part}"`);
  const line = shell ? [command, ...args].map(quote).join(" ") : command;
  const stdio = /** @type {const} */ (["inherit", "inherit", "inherit", lock ?? "ignore"]);
  const result = spawnSync(line, shell ? [] : args, { cwd: root, stdio: [...stdio], shell });
  if (result.error) console.error(`${command} did not start: ${result.error.message}`);
  return result;
}
