import { spawnSync } from "node:child_process";
import { readFileSync, rmSync } from "node:fs";
import { fileURLToPath } from "node:url";

export const root = fileURLToPath(new URL("..", import.meta.url));

// npm writes this list last, so it is there only after an install that went through.
const installedList = `${root}node_modules/.package-lock.json`;

/** Installs the packages of the lock file unless they are all there. */
export function installPackages() {
  if (isInstalled()) return;
  console.log("Installing packages ...");
  rmSync(installedList, { force: true });
  const { status } = run("npm", ["ci", "--no-audit", "--no-fund", "--loglevel=error"]);
  if (status !== 0) {
    console.error("The packages could not be installed. npm says why above.");
    process.exit(1);
  }
}

function isInstalled() {
  const wanted = readPackages(`${root}package-lock.json`);
  const installed = readPackages(installedList);
  return Object.entries(wanted).every(([path, entry]) => {
    if (!path.startsWith("node_modules/")) return true;
    const found = installed[path];
    // Packages for other systems are in the lock file, but never installed here.
    if (!found) return entry.optional;
    return found.version === entry.version && found.integrity === entry.integrity;
  });
}

/**
 * @param {string} file
 * @returns {Record<string, { version?: string, integrity?: string, optional?: boolean }>}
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
 */
export function run(command, args) {
  // On Windows npm is a script, which only a shell starts.
  const shell = process.platform === "win32";
  const result = spawnSync(command, args, { cwd: root, stdio: "inherit", shell });
  if (result.error) console.error(`${command} did not start: ${result.error.message}`);
  return result;
}
