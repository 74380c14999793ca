/*
 * Prints a locked and an open document through the real application and compares the result with
 * the file it came from. The browser's print function is replaced by one that notes the address of
 * the printing frame in the top page, and the tests wait for that note. Depending on
 * pdfViewerEnabled, the application prints either the PDF itself or a picture of each page, and
 * both ways are rendered and compared with the original. A key press in the page afterwards stands
 * for the end of the dialog.
 */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { buildFile, stream } from "../../../../tools/testing/build-file.ts";
import { writeInto } from "../../../../tools/testing/files.ts";
import { runQpdf } from "../../../../tools/testing/qpdf.ts";
import { difference, RenderedFile } from "../../../../tools/testing/renderer.ts";
import { type Application, startApplication } from "../application.ts";

declare global {
  /** The addresses of what was printed. */
  var printed: string[];
  /** How often the history has moved since. */
  var moves: number;
}

let application: Application;

const text = (content: string) => stream("", `BT /F1 24 Tf 40 60 Td (${content}) Tj ET`);
const look = "/Subtype/Form/BBox[0 0 80 20]";
/**
 * Objects are numbered from 1 by their place in this list, so 8 0 R is the Widget and 9 0 R the
 * red box. An entry put in between shifts these references. Page one is cropped to 260 x 180 and
 * turned, so it has to come out 180 wide and 260 high. Each page has a coloured annotation, which
 * shows in the comparison if printing drops it.
 */
const file = buildFile([
  "<</Type/Catalog/Pages 2 0 R/AcroForm<</Fields[8 0 R]>>>>",
  "<</Type/Pages/Kids[3 0 R 4 0 R]/Count 2/MediaBox[0 0 300 200]/Resources<</Font<</F1 5 0 R>>>>>>",
  "<</Type/Page/Parent 2 0 R/Rotate 90/CropBox[20 10 280 190]/Contents 6 0 R/Annots[7 0 R]>>",
  "<</Type/Page/Parent 2 0 R/Contents 6 0 R/Annots[8 0 R]>>",
  "<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>",
  text("A text"),
  "<</Type/Annot/Subtype/Square/F 4/Rect[40 100 120 120]/AP<</N 9 0 R>>>>",
  "<</Type/Annot/Subtype/Widget/FT/Tx/T(a)/F 4/Rect[140 100 220 120]/AP<</N 10 0 R>>>>",
  stream(look, "1 0 0 rg 0 0 80 20 re f"),
  stream(look, "0 0 1 rg 0 0 80 20 re f"),
]);
const original = new RenderedFile(file);

beforeAll(async () => {
  application = await startApplication();
  // The file opens with the first password, and its permissions forbid printing.
  const forbidding = ["--encrypt", "secret", "owner", "256", "--print=none", "--"];
  writeInto(application.storage, "a.pdf", runQpdf(file, forbidding));
  writeInto(application.storage, "open.pdf", file);
});
afterAll(() => application.close());

/** Opens the application in a browser whose own dialog stays away. */
async function open(isViewer: boolean): Promise<Page> {
  const page = await application.open();
  // This function is sent to the browser as text, so it can use nothing from the test but its
  // argument.
  const prepare = (pdfViewerEnabled: boolean) => {
    Object.defineProperty(navigator, "pdfViewerEnabled", { value: pdfViewerEnabled });
    globalThis.printed = [];
    globalThis.print = () => {
      // The call may come from a frame, which has a printed list of its own. Writing to the top
      // page puts the notes where the tests look for them.
      const page = top as unknown as typeof globalThis;
      page.printed.push(location.href);
      // Counting starts anew here, so steps in the history before the dialog don't matter.
      page.moves = 0;
      page.addEventListener("popstate", () => page.moves++);
    };
  };
  // The script runs in documents and frames that load from now on, and the call below it prepares
  // the page that is already there. Without both, a print from one of them would not be noted.
  await page.addInitScript(prepare, isViewer);
  await page.evaluate(prepare, isViewer);
  return page;
}

/** Prints the locked file from its sheet. */
async function print(isViewer: boolean): Promise<Page> {
  const page = await open(isViewer);
  const button = (name: string) => page.getByRole("button", { name, exact: true });
  await button("More, a.pdf").first().click();
  await button("Print").click();
  await page.getByRole("textbox").fill("secret");
  await button("Confirm").click();
  await page.waitForFunction(() => globalThis.printed.length > 0);
  // While the dialog is up, the page doesn't carry the application's own title.
  expect(await page.title()).toBe("Document");
  return page;
}

test("a browser that shows PDFs prints the document itself, without its limits", async () => {
  const page = await print(true);
  const bytes = await page.evaluate(async () => {
    const file = await fetch(globalThis.printed[0]);
    // The bytes leave the browser as a plain array of numbers and are put together again in the
    // test.
    return Array.from(new Uint8Array(await file.arrayBuffer()));
  });
  const printed = Uint8Array.from(bytes);
  expect(Buffer.from(printed).includes("/Encrypt")).toBe(false);
  for (const index of [0, 1]) {
    const [actual, expected] = [new RenderedFile(printed), original].map((each) =>
      each.render(index, 1, true),
    );
    // The PDF itself was printed, so not one pixel may differ, annotations included.
    expect(difference(actual, expected)).toBe(0);
  }
  await page.keyboard.press("Tab");
  expect(await page.title()).toBe("Paperlon");
  // The frame that held the document has to be gone once the dialog is over.
  expect(await page.locator("iframe").count()).toBe(0);
});

test("another one prints a picture of each page on a sheet of its size", async () => {
  const page = await print(false);
  // The sheet size is taken from the page's style, which gives the turned first page a sheet of
  // its own shape.
  const printed = new RenderedFile(await page.pdf({ preferCSSPageSize: true }));
  expect(printed.pageCount).toBe(2);
  for (const index of [0, 1]) {
    const [actual, expected] = [printed, original].map((each) => each.render(index, 1, true));
    // Pictures of pages are scaled once more on their way to the PDF, so a small difference is
    // allowed here.
    expect(difference(actual, expected)).toBeLessThan(0.01);
  }
  await page.keyboard.press("Tab");
  expect(await page.title()).toBe("Paperlon");
});

test("the browser's key for printing prints the document that is open, and not the screen", async () => {
  const page = await open(true);
  await page.getByRole("button", { name: "open.pdf" }).first().click();
  // The page count shows that the document has been loaded before the key is pressed.
  await page.getByText("1/2", { exact: true }).waitFor();
  await page.keyboard.press("Control+p");
  await page.waitForFunction(() => globalThis.printed.length > 0);
});

test("who taps twice and goes back still prints once, and nothing closes the dialog", async () => {
  const page = await open(true);
  await page.getByRole("button", { name: "open.pdf" }).first().click();
  const print = page.getByRole("button", { name: "Print", exact: true });
  await page.getByText("1/2", { exact: true }).waitFor();
  // Both clicks happen in one go inside the page, so the application can't draw the button anew
  // between them.
  await print.evaluate((button: HTMLElement) => {
    button.click();
    button.click();
  });
  await page.goBack();
  await page.waitForFunction(() => globalThis.printed.length > 0);
  // Entries of what has closed are taken out of the history after half a second.
  await page.waitForTimeout(1000);
  // One print and no step in the history after it: a step while the dialog is up is what would
  // close it.
  expect(await page.evaluate(() => [globalThis.printed.length, globalThis.moves])).toEqual([1, 0]);
});
