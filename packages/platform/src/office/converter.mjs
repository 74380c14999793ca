// Runs LibreOffice, which turns one document after another into PDF. The host starts this as a
// process of its own that can open LibreOffice's files alone: documents come and go by its pipes.
//
// LibreOffice is given a list of documents that don't exist yet. Whenever it looks for the next one,
// this thread, which serves its files, waits until the host sends one. So a document costs no start,
// and LibreOffice has its main thread for itself, without which it stands still at times.
import { readFileSync, readSync, writeSync } from "node:fs";
import { createRequire } from "node:module";
import { basename, join } from "node:path";
import { fileURLToPath } from "node:url";
import { inspect } from "node:util";
import { Worker } from "node:worker_threads";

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
/** @type {string[]} */
let complaints = [];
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
  current = receive();
}

function receive() {
  /** @type {import("./messages.ts").DocumentHeader} */
  const { kind, size } = JSON.parse(`${read(read(4).readUInt32LE())}`);
  const path = `/in/${number}.${kind}`;
  Module.FS.writeFile(path, read(size));
  complaints = [];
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

/** @param {number} size */
function read(size) {
  const data = Buffer.alloc(size);
  for (let position = 0; position < size; ) {
    const length = readSync(0, data, position, size - position, null);
    // The host has gone.
    if (length === 0) process.exit();
    position += length;
  }
  return data;
}

function send(pdf = new Uint8Array()) {
  /** @type {import("./messages.ts").PdfHeader} */
  const content = { size: pdf.length, complaints: complaints.join("\n") };
  const header = Buffer.from(JSON.stringify(content));
  const length = Buffer.alloc(4);
  length.writeUInt32LE(header.length);
  for (const part of [length, header, pdf]) write(part);
}

/**
 * @param {Uint8Array} data
 * @param {number} [pipe]
 */
function write(data, pipe = 1) {
  for (let position = 0; position < data.length; ) {
    try {
      position += writeSync(pipe, data, position);
    } catch (error) {
      // The host hasn't read yet what it was sent before.
      if (/** @type {NodeJS.ErrnoException} */ (error).code !== "EAGAIN") throw error;
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 1);
    }
  }
}

/** Also tells the host at once, which logs the last lines of a start that fails. @param {string} text */
function complain(text) {
  complaints.push(text);
  write(Buffer.from(`${text}\n`), 2);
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

// Ends with the host, which holds the other end of a pipe, also while this thread stands still. Nothing
// begins before that is sure.
const isWatched = new Int32Array(new SharedArrayBuffer(4));
new Worker(
  `const { workerData: isWatched } = require("node:worker_threads");
  Atomics.store(isWatched, 0, 1);
  Atomics.notify(isWatched, 0);
  try { require("node:fs").readSync(3, Buffer.alloc(1)); } finally { process.kill(process.pid, "SIGKILL"); }`,
  { eval: true, workerData: isWatched },
);
if (Atomics.wait(isWatched, 0, 0, 30_000) === "timed-out") process.exit(1);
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
  // LibreOffice's threads begin with it.
  mainScriptUrlOrBlob: fileURLToPath(new URL("sheets.mjs", import.meta.url)),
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
