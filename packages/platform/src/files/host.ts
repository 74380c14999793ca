/*
 * Serves the phone's files over HTTP, as the counterpart of the client's calls. Paths from a
 * request go through PhoneFolders before the disk is touched, while answers name files by the
 * client's paths, not the real ones. Bodies of new and replaced files pass through receive as
 * streams, and contents leave through sendFile in the same way. Failures are thrown, and those
 * made by refusal carry the status of the answer.
 */
import { statSync } from "node:fs";
import { type FileHandle, lstat, open, stat, unlink } from "node:fs/promises";
import { basename, dirname } from "node:path";
import { Readable } from "node:stream";
import { text } from "node:stream/consumers";
import type { FastifyInstance, FastifyReply, FastifyRequest } from "fastify";
import { CloudFiles } from "./cloud-files.ts";
import { onDisk } from "./disk-paths.ts";
import { renameFile } from "./free-name.ts";
import { errorStatus, type FileInfo, modifiedHeader, type WalkBatch } from "./messages.ts";
import type { PhoneFolders } from "./phone-folders.ts";
import { describe, walk } from "./walk.ts";
import { whenFree } from "./when-free.ts";
import { createFile, replaceFile } from "./write-file.ts";

/** More than a browser holds in one piece. */
const largestFile = 4 * 2 ** 30;
const chunkSize = 2 ** 20;

export function serveFiles(host: FastifyInstance, folders: PhoneFolders): void {
  // One for all requests, as it remembers what it has found out about each drive.
  const clouds = new CloudFiles();
  // Documents are written as they arrive, whatever they are.
  host.removeAllContentTypeParsers();
  // Leaves the body unread, so that the handlers can take it from request.raw themselves. A parser
  // that read it would leave them nothing.
  host.addContentTypeParser("*", (_request, _body, done) => done(null));

  host.get("/files", async (request, reply) => {
    const query = queryOf(request);
    const real = await folders.find(query.path);
    // Without an end, Infinity is brought down to the file's size, so the whole rest is sent.
    return sendFile(reply, real, query.get("start") ?? "0", query.get("end") ?? "Infinity");
  });

  host.post("/files/ends", async (request, reply) => {
    const length = Number(queryOf(request).get("length"));
    const paths: string[] = JSON.parse(await text(request.raw));
    // The answers keep the order of the paths, which is all that tells the client whose bytes are
    // whose.
    const ends = await Promise.all(paths.map((path) => readEnd(folders, clouds, path, length)));
    return reply.type("application/octet-stream").send(Buffer.concat(ends.flatMap(withLength)));
  });

  host.post("/files", async (request) => {
    const { path } = queryOf(request);
    return receive(request, async (body) => {
      const made = await createFile(await folders.findNew(path), body);
      // The name may have got a number: a wish for "/a/x.pdf" can be answered with "/a/x (1).pdf".
      return describe(`${dirname(path)}/${basename(made.path)}`, made.info);
    });
  });

  host.put("/files", async (request) => {
    const query = queryOf(request);
    const { path } = query;
    const [size, modified, kept] = ["size", "modified", "kept"].map((name) =>
      Number(query.get(name)),
    );
    return receive(request, async (body) => {
      const real = await folders.find(path);
      // Compares the file with what the client saw before it read it, and replaces it only if size
      // and time are the same. Check and replacement are synchronous, so no other request of this
      // process gets in between. An await here would open that gap.
      const commit = (replace: () => void) => {
        const now = describe(path, statSync(onDisk(real)));
        if (now.size !== size || now.modified !== modified) throw refusal(errorStatus.changed);
        replace();
      };
      // With 1000 bytes kept, the body holds only what comes from byte 1000 on, and the start is
      // taken from the present file.
      const data = kept > 0 ? behindStart(real, kept, body) : body;
      return describe(path, await replaceFile(real, data, { commit }));
    });
  });

  host.put("/files/own", async (request) => {
    const { path } = queryOf(request);
    return receive(request, async (body) => {
      return describe(path, await replaceFile(await folders.findOwn(path), body));
    });
  });

  host.delete("/files", async (request, reply) => {
    await unlink(onDisk(await folders.findEntry(queryOf(request).path)));
    return reply.code(204).send();
  });

  host.get("/files/info", async (request, reply) => {
    const { path } = queryOf(request);
    try {
      const info = await stat(onDisk(await folders.find(path)));
      if (info.isFile()) return describe(path, info);
    } catch (error) {
      // A missing file is an ordinary answer here, 204 like that for a folder, and the client's
      // stat makes undefined of it. Other errors go on.
      if ((error as NodeJS.ErrnoException).code !== "ENOENT") throw error;
    }
    return reply.code(204).send();
  });

  host.post("/files/name", async (request) => {
    const query = queryOf(request);
    const to = query.get("to") ?? "";
    const target = await folders.findEntry(to);
    const real = await folders.findEntry(query.path);
    // Looks at the entry itself: a link to a folder is no directory here, and can be renamed.
    if ((await lstat(onDisk(real))).isDirectory()) throw new Error("Only files are renamed");
    await whenFree(() => renameFile(real, target));
    return describe(to, await stat(onDisk(target)));
  });

  host.get("/files/walk", async (request, reply) => {
    const query = queryOf(request);
    const folder = query.path.replace(/\/+$/, "");
    const batches = walk(await folders.find(folder), folder, {
      skip: query.getAll("skip"),
      endings: query.getAll("ending"),
      closed: folders.settings,
    });
    return reply.type("application/x-ndjson").send(Readable.from(toLines(batches)));
  });
}

/** Has a document written as it arrives. */
async function receive(
  { headers, raw }: FastifyRequest,
  write: (body: AsyncIterable<Uint8Array>) => Promise<FileInfo>,
): Promise<FileInfo> {
  try {
    const length = Number(headers["content-length"] ?? Number.NaN);
    // Written this way round so that a missing length is refused too: it is NaN, and no comparison
    // with that holds.
    if (!(length <= largestFile)) throw refusal(413);
    // Leaving the loop early must not destroy the request, or no answer could be sent over its
    // connection.
    return await write(raw.iterator({ destroyOnReturn: false }));
  } catch (error) {
    // A browser reads no answer before it has sent everything.
    raw.resume();
    throw error;
  }
}

/**
 * Fastify takes the status of its answer from the error's statusCode.
 */
function refusal(statusCode: number): Error {
  return Object.assign(new Error("The file is not written"), { statusCode });
}

class Query extends URLSearchParams {
  get path(): string {
    return this.get("path") ?? "";
  }
}

function queryOf(request: FastifyRequest): Query {
  // A question mark within a path arrives encoded, so the second part is the whole query.
  return new Query(request.url.split("?")[1]);
}

/** The last bytes of a file, none where it can't be read or would have to be fetched from a cloud. */
async function readEnd(
  folders: PhoneFolders,
  clouds: CloudFiles,
  path: string,
  length: number,
): Promise<Buffer> {
  let file: FileHandle | undefined;
  try {
    const real = await folders.find(path);
    // Asked before the file is opened, as reading even its end would fetch all of it.
    if (await clouds.has(real, length)) return Buffer.alloc(0);
    file = await openFile(real);
    const { size } = await file.stat();
    // Of 5000 bytes and a length of 1024, reading starts at 3976. A file of 300 is read whole.
    const start = Math.max(0, size - length);
    const { buffer, bytesRead } = await file.read({
      buffer: Buffer.alloc(size - start),
      position: start,
    });
    // Fewer bytes than planned arrive when the file has shrunk since its size was taken.
    return buffer.subarray(0, bytesRead);
  } catch {
    // One failure must not spoil the others, which are awaited together. The empty entry keeps its
    // place in the order.
    return Buffer.alloc(0);
  } finally {
    await file?.close();
  }
}

/**
 * Puts the length in front, in four bytes with the highest first, as the client's getUint32 reads
 * it. A file without data still takes four.
 */
function withLength(data: Buffer): Buffer[] {
  const length = Buffer.alloc(4);
  length.writeUInt32BE(data.length);
  return [length, data];
}

async function openFile(real: string): Promise<FileHandle> {
  // Opening a pipe would wait for its writer.
  if ((await stat(onDisk(real))).isFile()) return open(onDisk(real));
  throw Object.assign(new Error("Not a file"), { code: "ENOENT" });
}

/** What a file begins with, and then what follows in its place from now on. */
async function* behindStart(real: string, length: number, rest: AsyncIterable<Uint8Array>) {
  const file = await openFile(real);
  // A file shorter than the part to keep can't be the one that the client read.
  if ((await file.stat()).size < length) {
    await file.close();
    throw refusal(errorStatus.changed);
  }
  // The end is inclusive: for a length of 1000, bytes 0 to 999 are read. The stream closes the
  // file itself when it is done.
  yield* file.createReadStream({ end: length - 1, highWaterMark: chunkSize });
  yield* rest;
}

async function sendFile(reply: FastifyReply, real: string, from: string, to: string) {
  const file = await openFile(real);
  const { size, modified } = describe("", await file.stat());
  const start = positionOf(from, size);
  // With a size of 1000, "-200" starts at 800 and leaves 200 bytes. An end before the start gives
  // zero, not a negative length.
  const length = Math.max(0, positionOf(to, size) - start);
  reply.type("application/octet-stream");
  reply.header(modifiedHeader, modified);
  // A read stream can't express an empty range, as its end is inclusive. Without a stream, the
  // file has to be closed here.
  if (length === 0) {
    await file.close();
    return reply.send(Buffer.alloc(0));
  }
  const end = start + length - 1;
  const stream = file.createReadStream({ start, end, highWaterMark: chunkSize });
  stream.once("end", () => {
    // The client would wait for the rest of a file that became shorter meanwhile.
    if (stream.bytesRead < length) reply.raw.destroy();
  });
  return reply.header("content-length", length).send(stream);
}

/** A position as `slice` takes it: counted from the end when negative, and inside the file. */
function positionOf(text: string, size: number): number {
  // What is no number counts as 0, but Infinity stays. For a size of 3, -5 becomes -2 and is then
  // raised to 0.
  const value = Math.trunc(Number(text)) || 0;
  return Math.min(Math.max(value < 0 ? size + value : value, 0), size);
}

/**
 * JSON escapes line breaks inside names, so each one in the output ends a batch, and the client
 * can parse line by line.
 */
async function* toLines(batches: AsyncIterable<WalkBatch>): AsyncGenerator<string> {
  for await (const batch of batches) yield `${JSON.stringify(batch)}\n`;
}
