// The pipes to the host, which has their other ends in libre-office.ts.
import { readSync, writeSync } from "node:fs";
import { Worker } from "node:worker_threads";

/** What LibreOffice has complained of since the latest document came. @type {string[]} */
let complaints = [];

/** Waits for the next document. */
export function receive() {
  /** @type {import("../messages.ts").DocumentHeader} */
  const { kind, size } = JSON.parse(`${read(read(4).readUInt32LE())}`);
  const data = read(size);
  complaints = [];
  return { kind, data };
}

export function send(pdf = new Uint8Array()) {
  /** @type {import("../messages.ts").PdfHeader} */
  const content = { size: pdf.length, complaints: complaints.join("\n") };
  const header = Buffer.from(JSON.stringify(content));
  const length = Buffer.alloc(4);
  length.writeUInt32LE(header.length);
  for (const part of [length, header, pdf]) write(1, part);
}

/** Also tells the host at once, which logs the last lines of a start that fails. @param {string} text */
export function complain(text) {
  complaints.push(text);
  write(2, Buffer.from(`${text}\n`));
}

/**
 * Ends this process with the host, which holds the other end of a pipe, also while this thread stands
 * still. Returns once that is sure.
 */
export function endWithHost() {
  const isWatched = new Int32Array(new SharedArrayBuffer(4));
  new Worker(
    `const { workerData: isWatched } = require("node:worker_threads");
    Atomics.store(isWatched, 0, 1);
    Atomics.notify(isWatched, 0);
    try { require("node:fs").readSync(3, Buffer.alloc(1)); } finally { process.kill(process.pid, "SIGKILL"); }`,
    { eval: true, workerData: isWatched },
  );
  if (Atomics.wait(isWatched, 0, 0, 30_000) === "timed-out") process.exit(1);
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

/**
 * @param {number} pipe
 * @param {Uint8Array} data
 */
function write(pipe, data) {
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
