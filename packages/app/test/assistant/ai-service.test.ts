/*
 * Checks the reading and summarising of PDF pages in a real browser, against a local server that
 * plays the language model. The server's address is put into the environment before the
 * application starts, and AIService.init must succeed before any test runs. A test builds a locked
 * document, has the page read and summarise it, and looks at the questions that reached the
 * server. That list is shared, so what one test leaves in it is seen by the next.
 */
import { PdfDocument, PdfStandardFont } from "@paperlon/engine";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { buildForm, widget } from "../../../../tools/testing/build-form.ts";
import { startModelServer } from "../../../../tools/testing/model-server.ts";
import { runQpdf } from "../../../../tools/testing/qpdf.ts";
import { languages } from "../../../platform/src/assistant/languages.ts";
import { type Application, startApplication } from "../application.ts";

let server: Awaited<ReturnType<typeof startModelServer>>;
let application: Application;
let page: Page;

beforeAll(async () => {
  // The answer is the same for any question; the first test expects it split into its parts, with
  // the dashes gone from the key points.
  server = await startModelServer(() => "Title: A\nSummary: B\nKey points:\n- C\n- D");
  process.env.PAPERLON_AI_URL = server.url;
  application = await startApplication();
  page = await application.open();
  expect(await page.evaluate(() => stage.AIService.init())).toBe(true);
});
afterAll(async () => {
  delete process.env.PAPERLON_AI_URL;
  await application.close();
  server.close();
});

/** Summarises pages of a locked document that has one for each text. The first one is filled in. */
function summarize(texts: readonly string[], pageIndexes: readonly number[]) {
  // The first text is the value of a form field and not drawn on the page, so finding it shows
  // that fields are read too. It goes into a PDF string as it is, and an unpaired bracket in it
  // would break the document.
  const form = buildForm({ objects: [widget(`/FT/Tx/T(a)/V(${texts[0]})`)] });
  const document = new PdfDocument({ inputBytes: form });
  const font = new PdfStandardFont("helvetica", 12);
  for (const text of texts.slice(1)) document.pages.add().graphics.drawString(text, font);
  // The first password opens the document, the second is the owner's, and 256 is the length of the
  // key in bits.
  const locked = runQpdf(document.saveSync(), ["--encrypt", "secret", "own", "256", "--"]);
  return page.evaluate(
    async ({ bytes, ...choice }) => {
      const file = new Blob([new Uint8Array(bytes)]);
      const pages = await stage.AIService.readPages({ file, password: "secret", ...choice });
      // A failure is turned into its code inside the browser, so a test can compare it like a
      // result, as with noText.
      const summary = stage.AIService.summarizePdf(pages, "criticalAnalysis");
      return { pages, summary: await summary.catch(({ code }) => code) };
    },
    { bytes: [...locked], pageCount: texts.length, pageIndexes },
  );
}

// Indexes 3, 2, 0 pick the texts in that order. The empty page keeps its place among the pages
// read but adds no words to the question.
test("the chosen pages of a locked document are summarised in their order", async () => {
  expect(await summarize(["One", "Two", "", "Four"], [3, 2, 0])).toEqual({
    pages: ["Four", "", "One"],
    summary: { title: "A", summary: "B", keyPoints: "C\nD" },
  });
  // Taking the question out also empties the list, which the next test relies on when it expects
  // that nothing was sent.
  const { text, instruction } = server.questions.pop()!;
  expect(text.split(/\s+/)).toEqual(["Four", "One"]);
  expect(instruction).toMatch(/english.*critical/s);
});

test("pages without text are not sent", async () => {
  expect(await summarize(["One", ""], [1])).toEqual({ pages: [""], summary: "noText" });
  expect(server.questions).toEqual([]);
});

test("languages are offered as far as the browser has letters for them", async () => {
  const { address, languages: offered } = await page.evaluate(() => ({ ...stage.AIService }));
  expect(address).toBe(new URL(server.url).origin);
  expect(offered).toContainEqual({ code: "english", name: "English" });
  const shown = await page.evaluate((all) => {
    const context = new OffscreenCanvas(40, 40).getContext("2d", { willReadFrequently: true })!;
    context.font = "20px sans-serif";
    const paint = (letter: string) => {
      context.clearRect(0, 0, 40, 40);
      context.fillText(letter, 10, 30);
      return context.getImageData(0, 0, 40, 40).data.join();
    };
    // This code point is a noncharacter, so fonts have no letter for it and the browser paints its
    // sign for a missing one. A language counts as shown if no letter of its name gives the same
    // pixels.
    const missing = paint("\u{10fffe}");
    return all.filter(({ name }) => [...name].every((letter) => paint(letter) !== missing));
  }, languages);
  expect(offered).toEqual(shown);
});
