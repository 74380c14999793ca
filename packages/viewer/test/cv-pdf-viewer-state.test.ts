import { PdfDocument, PdfPoint, PdfSize, PdfStandardFont } from "@paperlon/engine";
import { setTaskScript } from "@paperlon/platform";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { LocalWorker } from "../../../tools/testing/local-worker.ts";
import { type CvPdfViewerOptions, CvPdfViewerState } from "../src/cv-pdf-viewer-state.ts";
import type { StagedPages } from "../src/pages/page-stage.ts";
import { PdfViewerController } from "../src/pdf-viewer-controller.ts";
import { viewerTasks } from "../src/tasks.ts";
import { stubFrames } from "./frames.ts";
import { Phone } from "./phone.ts";

let phone: Phone;

// Node has no canvas: a bitmap stands for itself.
vi.mock("../src/pages/page-image.ts", () => ({
  PageImage: { prepare: () => undefined, show: async (bitmap: ImageBitmap) => bitmap },
}));

vi.mock("@paperlon/platform", async (importOriginal) => ({
  ...(await importOriginal<typeof import("@paperlon/platform")>()),
  get files() {
    return phone.files;
  },
  PdfViewerPlatform: {
    get instance() {
      return phone;
    },
  },
}));

const plain = makeFile();
const locked = makeFile("secret");

function makeFile(password?: string, text?: string): Uint8Array<ArrayBuffer> {
  const document = new PdfDocument();
  const { graphics } = document.pages.add();
  if (text) graphics.drawString(text, new PdfStandardFont("helvetica", 12));
  if (password) document.security.userPassword = password;
  return document.saveSync() as Uint8Array<ArrayBuffer>;
}

let viewer: CvPdfViewerState;
let controller: PdfViewerController;
let events: string[];

beforeEach(() => {
  vi.useFakeTimers();
  stubFrames();
  setTaskScript(LocalWorker.serve(viewerTasks));
  phone = new Phone();
  phone.put("plain", plain);
  phone.put("locked", locked);
  phone.put("text", new TextEncoder().encode("%PDF-1.7 is no more than a text"));
  viewer = new CvPdfViewerState();
  viewer.view.resize(new PdfSize(100, 200), 1);
  controller = new PdfViewerController();
  events = [];
});

afterEach(() => {
  viewer.dispose();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

async function show(options: CvPdfViewerOptions): Promise<void> {
  viewer.update({
    controller,
    onDocumentLoaded: () => events.push("loaded"),
    onDocumentLoadFailed: ({ error }) => events.push(error),
    onPageChanged: ({ newPageNumber }) => events.push(`page ${newPageNumber}`),
    ...options,
  });
  await vi.advanceTimersByTimeAsync(1000);
}

test.each([
  { what: "a file that is not there", file: "gone", event: "File Not Found" },
  { what: "a text", file: "text", event: "Format Error" },
  { what: "a protected file without a password", file: "locked", event: "Empty Password Error" },
  {
    what: "a protected file with another's password",
    file: "locked",
    password: "guess",
    event: "Invalid Password Error",
  },
  {
    what: "a protected file with its password",
    file: "locked",
    password: "secret",
    event: "loaded",
  },
])("says once how opening $what ended", async ({ file, password, event }) => {
  await show({ file, password });
  await show({ file, password });
  expect(events).toEqual([event]);
  expect(phone.openDocuments.size).toBe(event === "loaded" ? 1 : 0);
});

test("reports a document without pages and a renderer that refuses as errors", async () => {
  phone.pageSizes = [];
  await show({ file: "plain" });
  vi.spyOn(phone, "initializePdfRenderer").mockRejectedValue(new Error("code 3"));
  phone.put("other", makeFile());
  await show({ file: "other" });
  expect(events).toEqual(["Error", "Error"]);
  expect([viewer.getContent(), phone.openDocuments.size]).toEqual(["failed", 0]);
});

test("keeps a short document in the middle of a view that grows or shrinks", async () => {
  phone.pageSizes = [[100, 100]];
  await show({ file: "plain" });
  const style = { transform: "" };
  const pages = { style, toggleAttribute: () => false } as unknown as HTMLElement;
  viewer.view.place(pages, viewer.getContent() as StagedPages);
  expect(style.transform).toBe("translate(0px, 50px)");
  viewer.view.resize(new PdfSize(100, 150), 1);
  await vi.advanceTimersByTimeAsync(1000);
  expect(style.transform).toBe("translate(0px, 25px)");
});

test("writes a file anew that only the engine can read", async () => {
  vi.spyOn(phone, "initializePdfRenderer").mockRejectedValueOnce(new Error("code 3"));
  await show({ file: "plain" });
  expect(events).toEqual(["loaded"]);
});

test("goes to the page asked for while the file, and then its password, were missing", async () => {
  controller.jumpToPage(2);
  await show({ file: "locked" });
  await show({ file: "locked", password: "secret" });
  expect(events).toEqual(["Empty Password Error", "page 2", "loaded"]);
  expect([controller.pageNumber, controller.pageCount]).toEqual([2, 3]);
  expect(phone.reads).toEqual(["locked"]);
});

test("asks for a password until one is right, and once only who gives up", async () => {
  const { passwordPrompt: prompt } = viewer;
  const answer = async (password: string) => {
    prompt.answer(password);
    await vi.advanceTimersByTimeAsync(1000);
    return [prompt.getState(), events.at(-1)];
  };
  await show({ file: "locked", password: "old" });
  expect(prompt.getState()).toBe("open");
  expect(await answer("guess")).toEqual(["refused", "Invalid Password Error"]);
  expect(await answer("")).toEqual(["refused", "Empty Password Error"]);
  prompt.answer("guess");
  prompt.close();
  await vi.advanceTimersByTimeAsync(1000);
  expect([prompt.getState(), events.length]).toEqual(["closed", 4]);
  vi.spyOn(phone, "initializePdfRenderer").mockRejectedValueOnce(new Error("code 3"));
  vi.spyOn(phone, "initializePdfRenderer").mockRejectedValueOnce(new Error("code 3"));
  expect(await answer("secret")).toEqual(["closed", "Error"]);
  expect(await answer("secret")).toEqual(["closed", "loaded"]);
  // The application still gives the password that it had, and the file is another one now.
  phone.put("locked", makeFile("secret", "a contract"));
  await show({ file: "locked", password: "old" });
  expect([prompt.getState(), events.slice(5)]).toEqual(["closed", ["loaded", "loaded"]]);
  await show({ file: "plain" });
  await show({ file: "locked", canShowPasswordDialog: false });
  expect([prompt.getState(), events.at(-1)]).toEqual(["closed", "Empty Password Error"]);
});

test("tries a password that is given just before another look at the file", async () => {
  await show({ file: "locked" });
  viewer.update({ file: "locked" });
  const opened = show({ file: "locked", password: "secret" });
  vi.advanceTimersByTime(500);
  await opened;
  expect(events).toEqual(["Empty Password Error", "loaded"]);
});

test("searches a document once it is there, unless nobody wants that any more", async () => {
  phone.put("locked", makeFile("secret", "a contract"));
  const result = controller.searchText("Contract");
  const counts = () => [result.currentOccurrenceIndex, result.totalSearchTextCount];
  await show({ file: "locked" });
  expect(counts()).toEqual([0, 0]);
  await show({ file: "locked", password: "secret" });
  expect(counts()).toEqual([1, 1]);
  phone.put("renamed", phone.contents.get("locked")!.slice());
  await show({ file: "renamed", password: "secret" });
  expect(counts()).toEqual([1, 1]);
  await show({ file: "gone" });
  expect([counts(), result.hasSearchResult]).toEqual([[0, 0], false]);
  controller.searchText("Contract").clear();
  await show({ file: "locked", password: "secret" });
  expect(counts()).toEqual([0, 0]);
});

test("goes on with a search when the file changes, without leaving the place", async () => {
  phone.put("plain", makeFile(undefined, "a cat, a dog"));
  await show({ file: "plain" });
  const result = controller.searchText("a ");
  await vi.advanceTimersByTimeAsync(100);
  result.nextInstance();
  const counts = () => [result.currentOccurrenceIndex, result.totalSearchTextCount];
  expect(counts()).toEqual([2, 2]);
  controller.jumpTo(0, 30);
  phone.put("plain", makeFile(undefined, "a cat, a dog, a cow"));
  await show({ file: "plain" });
  expect([counts(), controller.scrollOffset.y]).toEqual([[2, 3], 30]);
  phone.put("plain", makeFile(undefined, "a cat"));
  await show({ file: "plain" });
  expect(counts()).toEqual([1, 1]);
  result.clear();
  phone.put("plain", makeFile(undefined, "a cat, a dog"));
  await show({ file: "plain" });
  expect(counts()).toEqual([0, 0]);
});

test("shows only the last of several files asked for at once", async () => {
  phone.put("other", makeFile());
  viewer.update({ file: "plain", onDocumentLoaded: () => events.push("plain") });
  viewer.update({ file: "gone", onDocumentLoadFailed: () => events.push("gone") });
  await show({ file: "other" });
  expect(events).toEqual(["loaded"]);
  expect(phone.openDocuments.size).toBe(1);
});

test("keeps what is open when its file is renamed, touched, gone or half written", async () => {
  await show({ file: "plain" });
  controller.jumpToPage(2);
  phone.put("renamed", plain.slice());
  await show({ file: "renamed" });
  phone.contents.delete("renamed");
  await show({ file: "renamed" });
  expect([events, controller.pageNumber]).toEqual([["loaded", "page 2"], 2]);
  phone.put("renamed", plain.slice(0, 20));
  await show({ file: "renamed" });
  expect([events, controller.pageNumber]).toEqual([["loaded", "page 2"], 2]);
  expect(phone.openDocuments.size).toBe(1);
});

test("shows a changed file at the same place, once somebody has written all of it", async () => {
  await show({ file: "plain" });
  controller.zoomLevel = 2;
  controller.jumpTo(20, 250);
  const { document } = viewer;
  const changed = makeFile(undefined, "changed");
  phone.put("plain", changed.slice(0, 20));
  await show({ file: "plain" });
  expect(viewer.document).toBe(document);
  phone.put("plain", changed);
  await vi.advanceTimersByTimeAsync(3000);
  expect(viewer.document).not.toBe(document);
  expect(events).toEqual(["loaded", "page 2", "loaded"]);
  expect([controller.zoomLevel, controller.scrollOffset]).toEqual([2, new PdfPoint(20, 250)]);
  expect(phone.openDocuments.size).toBe(1);
});

test("says where a page lies also when the file changes before the answer", async () => {
  await show({ file: "plain" });
  const { worker } = viewer.document!;
  const ask = vi.spyOn(worker, "ask").mockImplementation(
    () =>
      new Promise((_, reject) => {
        vi.spyOn(worker, "close").mockImplementation(() => reject(new Error("It is closed.")));
      }),
  );
  const place = controller.getPageGeometry(1);
  phone.put("plain", makeFile(undefined, "changed"));
  await show({ file: "plain" });
  expect(ask).toHaveBeenCalledOnce();
  expect((await place).pageNumber).toBe(1);
});

test("loads no changed file over what isn't written", async () => {
  await show({ file: "plain" });
  const { history } = viewer.document!;
  history.addChange({ undo: () => undefined, redo: () => undefined });
  phone.put("plain", makeFile(undefined, "changed"));
  await show({ file: "plain" });
  expect(events).toEqual(["loaded"]);
  history.undo();
  await show({ file: "plain" });
  expect(events).toEqual(["loaded", "loaded"]);
  phone.put("plain", makeFile("secret"));
  await show({ file: "plain" });
  expect(events).toEqual(["loaded", "loaded", "Empty Password Error"]);
});

test("turns pages within the document and keeps the zoom within its bounds", async () => {
  await show({ file: "plain" });
  const seen: number[] = [];
  for (const page of [0, 4, 2.5, Number.NaN, 2]) {
    controller.jumpToPage(page);
    seen.push(controller.pageNumber);
  }
  controller.nextPage();
  controller.nextPage();
  seen.push(controller.pageNumber);
  controller.previousPage();
  seen.push(controller.pageNumber);
  expect(seen).toEqual([1, 1, 1, 1, 2, 3, 2]);

  const zooms = [Number.NaN, 5, Number.NaN, 0.5].map((zoom) => {
    controller.zoomLevel = zoom;
    return controller.zoomLevel;
  });
  expect(zooms).toEqual([1, 3, 3, 1]);
});

test("knows what the file lacks, and writes it with its protection kept", async () => {
  await show({ file: "locked", password: "secret" });
  const document = viewer.document!;
  const { history } = document;
  const change = { undo: () => undefined, redo: () => undefined };
  const seen = [document.isUnwritten];
  const note = () => seen.push(document.isUnwritten);
  history.addChange(change);
  note();
  await expect(document.writeChanges(() => Promise.reject(new Error("full")))).rejects.toThrow();
  note();
  let written = plain;
  await document.writeChanges(async (file) => {
    written = new Uint8Array(await file.arrayBuffer());
    history.addChange({ ...change });
  });
  note();
  history.undo();
  note();
  history.undo();
  note();
  expect(seen).toEqual([false, true, true, true, false, true]);
  expect(() => new PdfDocument({ inputBytes: written })).toThrow("encrypted");
});

test("saves what opens without a password, after a failure and when the viewer is gone", async () => {
  await expect(controller.saveDocument()).rejects.toThrow("No document is open.");
  await show({ file: "locked", password: "secret" });
  vi.spyOn(PdfDocument.prototype, "save").mockRejectedValueOnce(new Error("too large"));
  await expect(controller.saveDocument()).rejects.toThrow("too large");
  const saved = controller.saveDocument();
  viewer.dispose();
  expect(new PdfDocument({ inputBytes: await saved }).pages.count).toBe(1);
});
