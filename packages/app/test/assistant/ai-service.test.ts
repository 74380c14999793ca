import { PdfDocument, PdfStandardFont } from "@paperlon/engine";
import { startHost } from "@paperlon/platform/host";
import { afterEach, expect, test, vi } from "vitest";
import { startModelServer } from "../../../../tools/testing/model-server.ts";
import { openPage, type Phone, startPhone } from "../../../../tools/testing/phone.ts";
import { runQpdf } from "../../../../tools/testing/qpdf.ts";
import { readPages } from "../../src/assistant/service/read-pages.ts";

type Server = Awaited<ReturnType<typeof startModelServer>>;

let phone: Phone;
let server: Server | undefined;

afterEach(async () => {
  server?.close();
  await phone.end();
});

/** Starts the application's side anew, with a host that knows the service at the address. */
async function start(url = "") {
  phone = await startPhone((options) => startHost({ ...options, model: { url } }));
  openPage(phone);
  vi.resetModules();
  return (await import("../../src/assistant/service/ai-service.ts")).AIService;
}

/** A page for each text, locked. */
function makeFile(...texts: string[]): Blob {
  const document = new PdfDocument();
  const font = new PdfStandardFont("helvetica", 12);
  for (const text of texts) document.pages.add().graphics.drawString(text, font);
  const locked = runQpdf(document.saveSync(), ["--encrypt", "secret", "own", "256", "--"]);
  return new Blob([locked as Uint8Array<ArrayBuffer>]);
}

test("the chosen pages of a locked file are read in their order, and summarised", async () => {
  server = await startModelServer(() => "Title: A\nSummary: B\nKey points:\n- C\n- D");
  const service = await start(server.url);
  expect(await service.init()).toBe(true);
  expect(service.address).toBe(new URL(server.url).origin);
  expect(service.languages).toContainEqual({ code: "english", name: "English" });

  const file = makeFile("One", "Two", "", "Four");
  const pages = await readPages({
    file,
    password: "secret",
    pageCount: 4,
    pageIndexes: [3, 2, 0],
  });
  expect(pages).toEqual(["Four", "", "One"]);
  const summary = await service.summarizePdf(pages, "criticalAnalysis");
  expect(summary).toEqual({ title: "A", summary: "B", keyPoints: "C\nD" });
  const [{ text, instruction }] = server.questions;
  expect(text.split(/\s+/)).toEqual(["Four", "One"]);
  expect(instruction).toMatch(/english.*critical/s);
});

test("nothing is sent for pages without text, and without a service there is no result", async () => {
  server = await startModelServer(() => "Summary: made up");
  const service = await start(server.url);
  await service.init();
  await expect(service.summarizePdf(["", ""], "official")).rejects.toMatchObject({
    code: "noText",
  });
  expect(server.questions).toEqual([]);
  await phone.end();

  const unconnected = await start();
  expect(await unconnected.init()).toBe(false);
  const translation = unconnected.translatePdf(["a"], "french");
  await expect(translation).rejects.toMatchObject({ code: "notConnected" });
});
