/*
 * Drives the renderer's client through fake workers, to check the order of its calls and what it
 * does when a call is dropped, a worker dies or a document closes. Every test begins with document
 * "a" open in the first worker, whose first message is therefore the opening. `settle` lets the
 * client get on with its work before a test looks at a worker or answers it. Answers go to the
 * calls in the order in which they were sent, not made.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { MethodChannelPdfViewer } from "../../src/renderer/client.ts";
import { FakeWorker, settle } from "../tasks/fake-worker.ts";

const readDocument = async () => new Uint8Array([1, 2, 3]);
let channel: MethodChannelPdfViewer;

beforeEach(async () => {
  FakeWorker.reset();
  channel = new MethodChannelPdfViewer(FakeWorker.start);
  const pageCount = channel.initializePdfRenderer({ documentID: "a", readDocument });
  await settle();
  // The page count can be awaited only after this, since it is the worker's answer that settles
  // it.
  await FakeWorker.all[0].answer(7);
  expect(await pageCount).toBe(7);
});

afterEach(() => {
  vi.useRealTimers();
});

/**
 * Turns a failure into its message, so that `Promise.all` can show dropped and finished pages side
 * by side.
 */
function requestPage(index: number, signal?: AbortSignal): Promise<unknown> {
  const request = channel.getPage({ index, width: 10, height: 10, documentID: "a" }, signal);
  return request.catch((error: Error) => error.message);
}

test("never sends what was dropped before its turn", async () => {
  const [worker] = FakeWorker.all;
  const dropped = new AbortController();
  const pages = [requestPage(1), requestPage(2, dropped.signal), requestPage(3)];
  // Page 2 still waits behind page 1 here. It fails with the reason given, and the worker never
  // hears of it.
  dropped.abort(new Error("out of view"));
  await settle();
  await worker.answer("first");
  await worker.answer("third");
  expect(await Promise.all(pages)).toEqual(["first", "out of view", "third"]);
  expect(worker.received.slice(1)).toMatchObject([
    { argument: { index: 1 } },
    { argument: { index: 3 } },
  ]);
});

test("makes pictures once no bitmap is waited for", async () => {
  const [worker] = FakeWorker.all;
  const picture = { documentID: "a", pageNumber: 2, dotsPerInch: 100, type: "image/png" } as const;
  const results = [requestPage(1), channel.getPicture(picture), requestPage(2)];
  await settle();
  // The picture was asked for second but is sent last, so the second answer belongs to page 2 and
  // the third to the picture.
  for (const result of ["first", "second", "picture"]) await worker.answer(result);
  expect(await Promise.all(results)).toEqual(["first", "picture", "second"]);
  expect(worker.received.slice(1).map(({ argument }) => argument)).toMatchObject([
    { index: 1 },
    { index: 2 },
    picture,
  ]);
});

test("gives a new renderer the same document when one dies, and then the call again", async () => {
  const page = requestPage(1);
  await settle();
  FakeWorker.all[0].onerror!({ message: "out of memory" });
  await settle();
  const [old, worker] = FakeWorker.all;
  expect(old.isTerminated).toBe(true);
  // The new worker has only the document at this point. The page follows once the opening is
  // answered with its 7 pages.
  expect(worker.received).toMatchObject([{ argument: { documentBytes: await readDocument() } }]);
  await worker.answer(7);
  await worker.answer("page");
  expect(await page).toBe("page");
});

test("gives up a call that kills two renderers, and answers the next", async () => {
  const pages = [requestPage(1), requestPage(2)];
  await settle();
  FakeWorker.all[0].onerror!({ message: "stack overflow" });
  await settle();
  // A worker can also report its end in a message. Page 1 has now cost two workers and fails,
  // while page 2 goes to a third, which has to open the document first.
  FakeWorker.all[1].onmessage!({ data: { lastWords: "stack overflow" } });
  expect(await pages[0]).toBe("A worker stopped: stack overflow");
  await settle();
  await FakeWorker.all[2].answer(7);
  await FakeWorker.all[2].answer("second");
  expect(await pages[1]).toBe("second");
});

test("does not wait long for a page that nobody wants any more", async () => {
  // The document was opened with real timers in `beforeEach`; from here on only `setTimeout`
  // stands still.
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  const dropped = new AbortController();
  const pages = [requestPage(1, dropped.signal), requestPage(2)];
  await settle();
  dropped.abort(new Error("out of view"));
  // The first worker never answers page 1. Within this second after the drop the client replaces
  // it, and the new worker gets the document and then page 2 alone.
  vi.advanceTimersByTime(1000);
  await settle();
  await FakeWorker.all[1].answer(7);
  await FakeWorker.all[1].answer("second");
  expect(await Promise.all(pages)).toEqual(["out of view", "second"]);
});

test("closes what it opened, and does not reopen a document to close it", async () => {
  const [worker] = FakeWorker.all;
  const closed = Promise.all([channel.closeDocument("a"), channel.closeDocument("a")]);
  await settle();
  await worker.answer(1000);
  await closed;
  // Two calls to close led to one task, and its single answer settled both.
  expect(worker.tasks).toEqual(["initializePdfRenderer", "closeDocument"]);
  expect(await requestPage(1)).toBe("The document is closed.");
  // Neither the page nor this third call reaches the worker, so its count of tasks stays at two.
  await channel.closeDocument("a");
  expect(worker.tasks.length).toBe(2);
});
