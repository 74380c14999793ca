/*
 * Answers requests for a document's PDF with lines of JSON: shares of what is fetched, then a path
 * or a failure. A PDF kept from before is answered at once; otherwise the request joins the job
 * for the same document or begins one. A job fetches the office package, converts the document and
 * keeps the PDF, and its entry in the shared map goes when it ends.
 */
import { access, constants, readFile, stat } from "node:fs/promises";
import type { ServerResponse } from "node:http";
import { extname, join } from "node:path";
import { Readable } from "node:stream";
import { setTimeout } from "node:timers/promises";
import type { FastifyInstance } from "fastify";
import { onDisk } from "../files/disk-paths.ts";
import { errorCode } from "../files/error-code.ts";
import type { FileInfo } from "../files/messages.ts";
import type { PhoneFolders } from "../files/phone-folders.ts";
import { describe } from "../files/walk.ts";
import { KeptPdfs } from "./kept-pdfs.ts";
import { type OfficeAnswer, OfficeError, type OfficeFailure } from "./messages.ts";
import { OfficeConverter } from "./office-converter.ts";
import { OfficePackage } from "./office-package.ts";

/** The time from one word on how much is fetched to the next, in milliseconds. */
const pause = 500;

/** A document that is being turned into a PDF, and the requests that wait for it. */
interface Job {
  readonly replies: Set<ServerResponse>;
  readonly end: Promise<OfficeAnswer>;
}

/** Turns Word, Excel and PowerPoint files into PDFs, for the viewer to show. */
export function serveOffice(host: FastifyInstance, folders: PhoneFolders): void {
  const officePackage = new OfficePackage(join(folders.settings, "office"));
  const converter = new OfficeConverter(officePackage);
  const kept = new KeptPdfs(folders);
  const jobs = new Map<string, Job>();

  const warn = (error: unknown) => host.log.warn(error);
  const sweep = () => void kept.sweep().catch(warn);
  sweep();
  void officePackage.sweep().catch(warn);
  host.addHook("onClose", async () => {
    converter.close();
    officePackage.close();
  });

  const begin = (real: string, document: FileInfo): Job => {
    const path = kept.locate(document);
    const replies = new Set<ServerResponse>();
    // True once every reply of this job is closed while another job still has an open one. It is a
    // function because replies come and go after the job has begun.
    const isInTheWay = () => !isAwaited({ replies }) && [...jobs.values()].some(isAwaited);
    const makePdf = async (): Promise<OfficeAnswer> => {
      await officePackage.fetch();
      // The converter's list of kinds is in lower case, so "Report.DOCX" gives "docx".
      const kind = extname(document.path).slice(1).toLowerCase();
      const data = await readFile(onDisk(real));
      // The PDF is stored before its path is returned, so whoever gets the path finds the file
      // there.
      await kept.keep(document, await converter.convert({ kind, data, isInTheWay }));
      return { path };
    };
    const end = makePdf()
      .catch((error): OfficeAnswer => {
        // Turned into an answer, since `end` is shared by all waiting requests and must not
        // reject: their streams have begun by then.
        const failure = toFailure(error);
        // The others say enough, and what they were caused by may quote the document.
        if (failure === "failed") warn(error);
        return { failure };
      })
      .finally(() => jobs.delete(path));
    const job = { replies, end };
    jobs.set(path, job);
    return job;
  };

  /** Somebody may open such a document soon. */
  host.post("/office/start", async (_request, reply) => {
    sweep();
    // Without the package nothing is started, so this request never sets off a fetch.
    if (officePackage.isFetched) void converter.start();
    return reply.code(204).send();
  });

  host.post<{ Querystring: { path: string } }>("/office", async ({ query }, reply) => {
    const real = await folders.find(query.path);
    // Fails before the stream begins, so an unreadable file still gets an error reply.
    await access(onDisk(real), constants.R_OK);
    const document = describe(query.path, await stat(onDisk(real)));
    const path = kept.locate(document);
    reply.type("application/x-ndjson");
    if (await kept.has(document)) return toLine({ path });
    sweep();
    // The path holds size and time, so a document that has changed gets a job of its own.
    const { replies, end } = jobs.get(path) ?? begin(real, document);
    replies.add(reply.raw);
    return Readable.from(follow(end, officePackage));
  });
}

function toFailure(error: OfficeError | NodeJS.ErrnoException): OfficeFailure {
  if (error instanceof OfficeError) return error.code;
  return errorCode(error.code ?? "") === "full" ? "full" : "failed";
}

function isAwaited({ replies }: Pick<Job, "replies">): boolean {
  return [...replies].some(({ destroyed }) => !destroyed);
}

/** Says how much is fetched until there is an answer. */
async function* follow(
  end: Promise<OfficeAnswer>,
  officePackage: OfficePackage,
): AsyncGenerator<string> {
  for (;;) {
    // The pause gives undefined, which means no answer yet. With an answer after 1200 ms, shares
    // go out at about 500 and 1000, then the answer.
    const answer = await Promise.race([end, setTimeout(pause)]);
    yield toLine(answer ?? { fetched: officePackage.measure() });
    if (answer) return;
  }
}

function toLine(answer: OfficeAnswer): string {
  return `${JSON.stringify(answer)}\n`;
}
