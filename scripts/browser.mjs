import { accessSync, constants, existsSync } from "node:fs";
import { delimiter, join } from "node:path";
import { root, run } from "./install.mjs";

const names = ["chromium", "chromium-browser", "google-chrome", "google-chrome-stable"];

/** The Chromium that PAPERLON_CHROMIUM names, else the first on the PATH, else the test tool's own. */
export async function findBrowser() {
  if (process.env.PAPERLON_CHROMIUM) return process.env.PAPERLON_CHROMIUM;
  const folders = (process.env.PATH ?? "").split(delimiter).filter(Boolean);
  const onPath = names.flatMap((name) => folders.map((folder) => join(folder, name)));
  const { chromium } = await import("playwright-core");
  return [...onPath, chromium.executablePath()].find(isExecutable);
}

/** Finds a browser for the tests, or installs one. */
export async function installBrowser() {
  const found = await findBrowser();
  if (found) return found;
  console.log("Installing Chromium for the tests ...");
  if (process.getuid?.() === 0 && existsSync("/usr/bin/apt-get")) installFromDebian();
  if (!(await findBrowser())) {
    const tool = `${root}node_modules/playwright-core/cli.js`;
    run(process.execPath, [tool, "install", "chromium", "--no-shell"]);
  }
  return findBrowser();
}

function installFromDebian() {
  process.env.DEBIAN_FRONTEND = "noninteractive";
  // An install that was interrupted has to be brought to its end before the next one.
  run("dpkg", ["--configure", "-a"]);
  run("apt-get", ["update", "-qq"]);
  run("apt-get", ["install", "-qq", "--no-install-recommends", "chromium"]);
}

/** @param {string} path */
function isExecutable(path) {
  try {
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}
