/*
 * Drives the assistant's screens in a browser page against a local model server whose reply each
 * test can choose. The tests share one server and one application; a test usually sets `answer`,
 * walks through `choosePages`, taps on to a result and then looks at the screen, at the server's
 * `questions` or at the stored PDF. `questions` grows over the whole run, so later tests compare
 * its length with an earlier one, and the first test has to stay first because it reads the first
 * entry.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { Page, Route } from "playwright-core";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { makePdf, writeInto } from "../../../../tools/testing/files.ts";
import { say, startModelServer } from "../../../../tools/testing/model-server.ts";
import { findFaults } from "../../../../tools/testing/qpdf.ts";
import { RenderedFile } from "../../../../tools/testing/renderer.ts";
import { type Application, startApplication } from "../application.ts";
import { takePicture } from "../editing/take-picture.ts";

let model: Awaited<ReturnType<typeof startModelServer>>;
/**
 * Looked up anew for each question by the wrapper in `beforeAll`, so a test can replace it while
 * the server runs. A test that sets none keeps the one from before.
 */
let answer: Parameters<typeof startModelServer>[0];
let application: Application;
let page: Page;

beforeAll(async () => {
  model = await startModelServer((...question) => answer(...question));
  // Has to be set before the application starts; the tests that move the service later also set it
  // first and then restart.
  vi.stubEnv("PAPERLON_AI_URL", model.url);
  application = await startApplication();
});
afterAll(async () => {
  vi.unstubAllEnvs();
  await application.close();
  model.close();
});

/**
 * `exact` counts for strings only. A regular expression is matched as it is, so `/^a\.pdf/` also
 * finds a button whose name goes on after the file name.
 */
const button = (name: string | RegExp) => page.getByRole("button", { name, exact: true });
const read = (path: string) => readFileSync(join(application.storage, path));

/** Goes from the document to the screen that asks what is wanted. */
async function choosePages(task: string, numbers: readonly number[]): Promise<void> {
  // The fourth page is empty on purpose: the test about pages without text needs it.
  writeInto(application.storage, "a.pdf", makePdf(["One", "Two", "Three", ""]));
  page = await application.open({ hasTouch: true });
  await button(/^a\.pdf/)
    .first()
    .tap();
  await page
    .getByRole("main", { name: "a.pdf" })
    .getByRole("button", { name: "AI Assistant" })
    .tap();
  await button(task).tap();
  for (const number of numbers) await page.getByRole("checkbox", { name: `Page ${number}` }).tap();
}

test("pages are summarised in the order that they were given, and the summary is kept as a PDF", async () => {
  answer = () =>
    "Title: Numbers\nType: List\nSummary: It counts.\nKey points:\n- One\n- Three\nConclusion: Fine";
  await choosePages("AI Summary", [1, 3]);
  // Two steps to the left take page 3 past pages 2 and 1. The chosen pages are then 3 and 1, which
  // is why the server must get "Three" before "One".
  await page.getByRole("checkbox", { name: "Page 3" }).focus();
  await page.keyboard.press("Shift+ArrowLeft");
  await page.keyboard.press("Shift+ArrowLeft");
  await button("Continue").tap();
  await page.getByText(new URL(model.url).origin).waitFor();
  await button("Informative").tap();
  await page.getByText("Academic").tap();
  // Going back closes the choice of a style without undoing it, as the instruction must still name
  // "academic".
  await page.goBack();
  await button("Start Summary").tap();
  await page.getByRole("heading", { name: "Numbers" }).waitFor();
  const [{ instruction, text }] = model.questions;
  expect(instruction).toContain("academic");
  // Takes only the words, so whatever stands between the pages in the question doesn't matter, but
  // their order does.
  expect(text.match(/\w+/g)).toEqual(["Three", "One"]);

  await button("Download").tap();
  await page.getByRole("textbox").fill("Short");
  await button("Save").tap();
  await page.getByText("Download Successfully!").waitFor();
  const made = new RenderedFile(read("Download/Short.pdf"));
  // Order and further lines are left open here. "• Three" shows that the "- Three" of the answer
  // was read as a list item and not copied as it came.
  expect(made.text(0).split(/\s*\n/)).toEqual(
    expect.arrayContaining(["Numbers", "It counts.", "• Three", "Fine"]),
  );
  // The result took a while, and is still there.
  await page.goBack();
  await page.getByRole("heading", { name: "Numbers" }).waitFor();
});

/** Has a page translated and that made into a PDF, once it is shown to its end. */
async function keepTranslation(end: string): Promise<Buffer> {
  await choosePages("AI Translate", [1]);
  await button("Continue").tap();
  await button("Start Translate").tap();
  await page.getByText(end).waitFor();
  await button("Download").tap();
  // The storage is shared by the tests, so a name from the clock keeps `read` from finding the PDF
  // of an earlier one.
  const name = `${Date.now()}`;
  await page.getByRole("textbox").fill(name);
  await button("Save").tap();
  await page.getByText("Download Successfully!").waitFor();
  return read(`Download/${name}.pdf`);
}

test("a long translation becomes a PDF with as many pages as it takes, without a lost letter", async () => {
  // Chinese characters, Arabic, Devanagari and Latin letters, and an emoji that takes two UTF-16
  // units: a script without a font, or a character cut in two, would show in the count at the end.
  const words = "契約 حقوق हक Vertrag 🙂";
  const rows = Array.from({ length: 45 }, () => `<tr><td>Row</td><td>${words}</td></tr>`);
  const paragraphs = Array.from({ length: 45 }, (_, index) => `<p>${index} ${words}</p>`);
  const text = `<table>${rows.join("")}</table>${paragraphs.join("")}`;
  // If the script ran, it would empty the page, and the wait for the end of the text would fail.
  answer = () => `<script>document.body.remove()</script>${text}`;
  // The paragraphs are numbered from 0 to 44, so this is the last one, and the whole text is there
  // once it shows.
  const file = await keepTranslation(`44 ${words}`);
  expect(findFaults(file)).toBe("");
  const made = new RenderedFile(file);
  expect(made.pageCount).toBeGreaterThan(1);
  const written = Array.from({ length: made.pageCount }, (_, index) => made.text(index)).join("\n");
  // Each word stands in 45 rows and 45 paragraphs. Splitting at 90 places gives 91 pieces; one
  // lost word would give 90.
  for (const word of words.split(" ")) expect(written.split(word)).toHaveLength(91);
});

test("a table in a language that runs left does so on paper, also where it begins with a number", async () => {
  // A number has no direction of its own, so the direction of the table has to come from the
  // Hebrew in the second cell. The first cell then lies on the right. The parser closes the open
  // cells itself.
  answer = () => "<table><tr><td>7<td>שכר</table>";
  const made = new RenderedFile(await keepTranslation("שכר"));
  const characters = made.characters(0);
  const leftOf = (letter: string) => characters.find(({ character }) => character === letter)!.left;
  expect(leftOf("7")).toBeGreaterThan(leftOf("ש"));
});

test("leaving the page asks first while the assistant works, and until its result is kept", async () => {
  // Does nothing until a question arrives. From then on it holds the way to answer, so the request
  // stays open for as long as the test wants.
  let finish = (_: string) => {};
  answer = async (_, response) => {
    finish = (text) => say(response, text);
  };
  const tryToLeave = async () => {
    // The listener has to be there before the reload sets off the dialog, and the reload can't be
    // awaited first, since it hangs until the dialog is answered. Once dismissed, it runs into its
    // timeout of a second and gives "stayed"; a page that did reload would give something else.
    const asked = page.waitForEvent("dialog");
    const reload = page.reload({ timeout: 1000 }).catch(() => "stayed");
    await (await asked).dismiss();
    expect(await reload).toBe("stayed");
  };
  const asked = model.questions.length;
  await choosePages("AI Summary", [1]);
  await button("Continue").tap();
  await button("Start Summary").tap();
  // Calling `finish` before the question has reached the server would send nothing, and the page
  // would wait in vain.
  await expect.poll(() => model.questions.length).toBe(asked + 1);
  await tryToLeave();
  finish("Summary: Fine");
  await page.getByText("Fine").waitFor();
  await tryToLeave();
  await button("Download").tap();
  await button("Save").tap();
  await page.getByText("Download Successfully!").waitFor();
  // Any question would now be answered with staying, so the reload gets through only if none is
  // asked.
  page.on("dialog", (question) => question.dismiss());
  await page.reload();
  await button("AI Assistant").waitFor();
});

test("back and the way home ask before a long translation is lost", async () => {
  answer = () => `${"<p>Word</p>".repeat(1000)}<p>The end</p>`;
  await choosePages("AI Translate", [2]);
  await button("Continue").tap();
  await button("Start Translate").tap();
  await page.getByText("The end").waitFor();
  await page.goBack();
  await page.getByText("Exit and discard the changes?").waitFor();
  // Escape turns the question down and leaves the translation open, so the way home has to ask
  // again.
  await page.keyboard.press("Escape");
  await button("Home").tap();
  await button("Discard").tap();
  await page.getByRole("navigation").waitFor();
});

test("back ends a request, and with it the work of the service", async () => {
  // The answer never writes anything, it only waits for its response to be closed. `ended`
  // therefore settles when the waiting side gives up, not when an answer is complete.
  const ended = new Promise((resolve) => {
    answer = async (_, response) => {
      response.on("close", resolve);
    };
  });
  const asked = model.questions.length;
  await choosePages("AI Summary", [2]);
  await button("Continue").tap();
  await button("Start Summary").tap();
  // Where people want less motion, an empty bar would look stuck.
  const greenOfBar = async () => {
    const bar = await page.getByRole("progressbar").boundingBox();
    const { width, height, pixels } = await takePicture(page, bar!);
    // Four bytes make a pixel, and green is the second. With a width of 100 and a height of 10
    // this is pixel 550, in row 5 and column 50, the middle of the bar, and so byte 2201.
    return pixels[4 * Math.floor((width * height + width) / 2) + 1];
  };
  await expect.poll(greenOfBar).toBeLessThan(100);
  await expect.poll(() => model.questions.length).toBe(asked + 1);
  await page.goBack();
  await ended;
  await button("Start Summary").waitFor();
  // Ending a request on purpose is no failure, so no message may stay behind.
  await page.getByRole("dialog").waitFor({ state: "detached" });
});

test("pages without text are said to have none, and nobody is asked about them", async () => {
  const asked = model.questions.length;
  await choosePages("AI Summary", [4]);
  await button("Continue").tap();
  await page.getByText(/have no text/).waitFor();
  await button("Start Summary").tap();
  await page
    .getByRole("dialog")
    .getByText(/have no text/)
    .waitFor();
  // Both the screen and the dialog have refused by now, and the count shows that no question went
  // out on the way.
  expect(model.questions.length).toBe(asked);
});

test("who has connected no service is told how to, before anything else", async () => {
  page = await application.open({ hasTouch: true });
  // Answered in the browser, so the shared application keeps its service while this page hears of
  // none.
  await page.route("**/assistant", (route) => route.fulfill({ status: 204 }));
  await button("AI Assistant").tap();
  await button("AI Translate").tap();
  await page
    .getByRole("dialog")
    .getByText(/PAPERLON_AI_URL/)
    .waitFor();
});

test("who uses the assistant for the first time when nothing serves it any more is told so", async () => {
  page = await application.open({ hasTouch: true });
  await page.route("**/assistant", (route) => route.abort());
  await button("AI Assistant").tap();
  await button("AI Summary").tap();
  await page
    .getByRole("dialog")
    .getByText(/no longer running/)
    .waitFor();
});

test("feedback goes to the configured address, and stays until the user has sent it", async () => {
  page = await application.open({ hasTouch: true });
  await button("AI Assistant").tap();
  await button("AI Summary").waitFor();
  // `count` doesn't wait, so the line before makes sure that the screen is there; otherwise a
  // button that is merely late would pass as missing.
  expect(await button("Give me a feedback").count()).toBe(0);

  const values = { app_config: { email: "a+b@example.com" } };
  await page.route("**/configuration", (route) =>
    route.fulfill({ json: { values, isFresh: true } }),
  );
  await page.reload();
  await button("AI Assistant").tap();
  await button("Give me a feedback").tap();
  await page.getByText("To: a+b@example.com").waitFor();
  // Catches the address instead of opening it, and hands it out through the title. A reload would
  // undo this, so it comes after the one above.
  await page.evaluate(() => {
    window.open = (address) => {
      document.title = `${address}`;
      return null;
    };
  });
  await page.getByRole("textbox").fill(" 100 % & more?\nFine ");
  await button("Send Feedback").tap();
  const mail = new URL(await page.title());
  expect(decodeURIComponent(mail.pathname)).toBe("a+b@example.com");
  // Spaces at both ends are gone and the line break is the pair that mail uses. An `&` that wasn't
  // encoded would have ended the body after "100 % ".
  expect(mail.searchParams.get("body")).toBe("100 % & more?\r\nFine");
  expect(await page.getByRole("textbox").inputValue()).toContain("Fine");
});

test("a text goes to another service only after the user has read where that is", async () => {
  answer = () => "Summary: Fine";
  const other = await startModelServer((...question) => answer(...question));
  const { origin } = new URL(other.url);
  await choosePages("AI Summary", [1]);
  await button("Continue").tap();
  // The page has already shown the old address when the service moves. The variable isn't set
  // back, so a test added behind this one can't count on `model` without setting it and
  // restarting.
  vi.stubEnv("PAPERLON_AI_URL", other.url);
  await application.restart();
  await button("Start Summary").tap();
  await page.getByRole("dialog").getByText(origin).waitFor();
  expect(other.questions).toEqual([]);
  // Agreeing only closes the message. The text is sent by the second tap on "Start Summary", after
  // the screen shows the new address.
  await button("OK").tap();
  await page.getByRole("main").getByText(origin).waitFor();
  await button("Start Summary").tap();
  await page.getByText("Fine").waitFor();
  other.close();
});

test("who stops waiting while the service moves still reads where the text goes next", async () => {
  const other = await startModelServer(() => "Summary: Fine");
  await choosePages("AI Summary", [1]);
  await button("Continue").tap();
  vi.stubEnv("PAPERLON_AI_URL", other.url);
  await application.restart();
  // Holds back the page's GET by keeping its route instead of continuing it, which leaves time to
  // cancel in between. Requests with other methods pass.
  const asked = new Promise<Route>((resolve) => {
    page.route("**/assistant", (route) =>
      route.request().method() === "GET" ? resolve(route) : route.continue(),
    );
  });
  await button("Start Summary").tap();
  const question = await asked;
  await button("Cancel").tap();
  // The reply comes after the user has cancelled. It must still update the address on the screen,
  // but must not send the text.
  await question.continue();
  await page.getByRole("main").getByText(new URL(other.url).origin).waitFor();
  expect(other.questions).toEqual([]);
  other.close();
});
