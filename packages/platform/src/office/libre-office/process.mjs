// Runs LibreOffice, which turns one document after another into PDF. The host starts this as a
// process of its own that can open LibreOffice's files alone: documents come and go by its pipes.
//
// LibreOffice is given a list of documents that don't exist yet. Whenever it looks for the next one,
// this thread, which serves its files, waits until the host sends one. So a document costs no start,
// and LibreOffice has its main thread for itself, without which it stands still at times.
import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import { basename, join } from "node:path";
import { fileURLToPath } from "node:url";
import { inspect } from "node:util";
import { complain, endWithHost, receive, send } from "./pipes.mjs";

const [folder, mostDocuments, ...fonts] = process.argv.slice(2);

/** In the order in which LibreOffice looks for them. */
const kinds = ["doc", "docx", "xls", "xlsx", "ppt", "pptx"];

/** The host ends this sooner unless it has died, in milliseconds. */
const longestConversion = 300_000;

/** In pages of 64 KB. */
const memory = { initial: 2 ** 14, maximum: 2 ** 15, shared: true };

const settings = {
  "Filter/PDF/Export": {
    // What people write into fields would never reach the document.
    ExportFormFields: false,
    // The viewer reads the pages themselves. Marks would make the file of a long list thirty times larger.
    UseTaggedPDF: false,
  },
  "Security/Scripting": { MacroSecurityLevel: 3, DisableMacrosExecution: true },
};

const items = Object.entries(settings).flatMap(([path, values]) =>
  Object.entries(values).map(
    ([name, value]) =>
      `<item oor:path="/org.openoffice.Office.Common/${path}">` +
      `<prop oor:name="${name}" oor:op="fuse"><value>${value}</value></prop></item>`,
  ),
);
const registry = `<?xml version="1.0" encoding="UTF-8"?>
<oor:items xmlns:oor="http://openoffice.org/2001/registry">${items.join("")}</oor:items>`;

/** The document's place in the list, from 1. */
let number = 0;
/** @type {{ path: string, kind: string } | undefined} */
let current;
/** @type {NodeJS.Timeout | undefined} */
let timer;

/** @param {string} path */
function onLookup(path) {
  const [, wanted, kind] = /^\/in\/(\d+)\.(\w+)$/.exec(path) ?? [];
  if (!wanted) return;
  const isNext = Number(wanted) > number;
  if (current && (isNext || kinds.indexOf(kind) > kinds.indexOf(current.kind))) finish(current);
  if (!isNext) return;
  number = Number(wanted);
  if (number === 1) send();
  current = begin();
}

function begin() {
  const { kind, data } = receive();
  const path = `/in/${number}.${kind}`;
  Module.FS.writeFile(path, data);
  timer = setTimeout(() => process.exit(), longestConversion);
  return { path, kind };
}

/** @param {{ path: string }} document */
function finish({ path }) {
  clearTimeout(timer);
  const { FS } = Module;
  const result = `/out/${number}.pdf`;
  const isDone = FS.analyzePath(result).exists;
  send(isDone ? FS.readFile(result) : undefined);
  if (isDone) FS.unlink(result);
  FS.unlink(path);
  current = undefined;
}

function prepare() {
  const { FS } = Module;
  for (const path of ["/in", "/out", "/instdir/user"]) FS.mkdir(path);
  FS.writeFile("/instdir/user/registrymodifications.xcu", registry);
  for (const font of fonts) {
    FS.writeFile(`/instdir/share/fonts/truetype/${basename(font)}`, readFileSync(font));
  }
  const { lookupPath } = FS;
  FS.lookupPath = (/** @type {unknown} */ path, /** @type {unknown[]} */ ...options) => {
    if (typeof path === "string") onLookup(path);
    return lookupPath.call(FS, path, ...options);
  };
}

endWithHost();
// Node would print it only after the next line has ended everything.
process.on("uncaughtExceptionMonitor", (error) => complain(inspect(error)));
// Node would wait for LibreOffice's threads, which may stand still, too.
process.on("exit", () => process.kill(process.pid, "SIGKILL"));

process.chdir(folder);
const Module = {
  // It would take the path of this script, and fails with most letters in it.
  thisProgram: "soffice",
  /** LibreOffice's files, once it has begun. @type {any} */
  FS: undefined,
  preRun: [prepare],
  wasmMemory: new WebAssembly.Memory(memory),
  locateFile: (/** @type {string} */ name) => name,
  mainScriptUrlOrBlob: fileURLToPath(new URL("thread.mjs", import.meta.url)),
  print() {},
  printErr: complain,
  arguments: [
    ...["--headless", "--norestore", "--nologo", "--convert-to", "pdf", "--outdir", "/out"],
    // One more than there are: it has done with the last when it looks for the next.
    ...Array.from({ length: Number(mostDocuments) + 1 }, (_, index) =>
      kinds.map((kind) => `/in/${index + 1}.${kind}`),
    ).flat(),
  ],
};
Object.assign(globalThis, { Module });
createRequire(import.meta.url)(join(folder, "soffice.cjs"));
