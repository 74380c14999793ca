/*
 * Drives the merge tool in a browser against a running application whose storage is a real folder.
 * The tests share one application but open a page of their own, which the helpers reach through
 * `page`, so `open` has to come before the page is touched. A file's only page bears the file's
 * path as its text, and so the order in the list and in the merged document can both be compared
 * with names.
 */
import { readFileSync, rmSync } from "node:fs";
import { join } from "node:path";
import { storagePath } from "@paperlon/platform";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { makePdf, writeInto } from "../../../../tools/testing/files.ts";
import { fingersOn } from "../../../../tools/testing/fingers-on.ts";
import { moveLate } from "../../../../tools/testing/late-finger.ts";
import { findFaults } from "../../../../tools/testing/qpdf.ts";
import { RenderedFile } from "../../../../tools/testing/renderer.ts";
import type { FileModel } from "../../src/documents/store/file-model.ts";
import type {} from "../../src/steps/result/file-success-screen.tsx";
import { type Application, holdBack, startApplication } from "../application.ts";

let application: Application;
let page: Page;

beforeAll(async () => {
  application = await startApplication();
});
afterAll(() => application.close());

const write = (path: string, password?: string) =>
  writeInto(application.storage, path, makePdf([path], password));

const button = (name: string) => page.getByRole("button", { name, exact: true });
const file = (name: string) => page.getByRole("checkbox", { name });
const order = () =>
  page
    .getByRole("listitem")
    .evaluateAll((rows) => rows.map((row) => row.querySelector("bdi")?.textContent));

test("three files, one of them locked, are picked, put in order, merged and opened", async () => {
  for (const path of ["a.pdf", "b.pdf", "Download/All.pdf"]) write(path);
  write("locked.pdf", "secret");
  page = await application.open({ hasTouch: true });

  await button("More").last().tap();
  await button("Merge PDF").tap();
  await file("a.pdf").tap();
  await file("b.pdf").tap();
  await file("locked.pdf").tap();
  await page.getByRole("textbox").fill("secret");
  await button("Confirm").tap();
  // The longer time makes sure that the second of the two taps below still falls within it,
  // however slow the machine is.
  await page.evaluate(() => {
    stage.appRouter.taps.reactionTime = 60_000;
  });
  // A double tap leads to their order, and not past it.
  await button("Next (3 files)").dblclick();
  await drag(2, 0);
  await expect.poll(order).toEqual(["locked.pdf", "a.pdf", "b.pdf"]);
  // Row 1 is now a.pdf; dropped on row 0 it changes places with locked.pdf.
  await dragByHandle(1, 0);
  await expect.poll(order).toEqual(["a.pdf", "locked.pdf", "b.pdf"]);

  await button("Merge").tap();
  await page.getByRole("textbox").fill("All");
  await button("Save").tap();
  await page.getByText("Merge PDF Successfully!").waitFor();
  // Download/All.pdf was there before, so the new file gets a number.
  const merged = readFileSync(join(application.storage, "Download/All (1).pdf"));
  expect(findFaults(merged)).toBe("");
  const pages = new RenderedFile(merged);
  const texts = Array.from({ length: pages.pageCount }, (_, index) => pages.text(index));
  expect(texts).toEqual(["a.pdf", "locked.pdf", "b.pdf"]);

  // Back leads nowhere from here: the tool is done.
  await page.goBack();
  await button("Open").tap();
  await page.getByRole("main", { name: "All (1).pdf" }).waitFor();
  await page.goBack();
  await page.getByRole("navigation").waitFor();
});

test("nobody is asked for the password of a file that they don't wait for any more", async () => {
  for (const path of ["first.pdf", "second.pdf"]) write(path, "secret");
  page = await application.open({ hasTouch: true });
  await button("More").last().tap();
  await button("Merge PDF").tap();
  const first = "**/files?path=*first*";
  // Holds the answer for first.pdf back until `readFirst` is called, so that both taps on it fall
  // into the wait: one chooses it, the next takes it back.
  const readFirst = await holdBack(page, first);
  await file("first.pdf").tap();
  await file("first.pdf").tap();
  await file("second.pdf").tap();
  readFirst();
  await page.getByRole("dialog").getByText("second.pdf").waitFor();
  await button("Cancel").tap();

  const readAgain = await holdBack(page, first);
  // This time the whole tool is left during the wait, rather than the one file.
  await file("first.pdf").tap();
  await page.goBack();
  // Listening begins before the answer is let go, as otherwise it could arrive unnoticed.
  const read = page.waitForResponse(first);
  readAgain();
  await (await read).finished();
  // Whoever is asked is asked soon after that.
  await page.waitForTimeout(1000);
  expect(await page.getByRole("dialog").count()).toBe(0);
});

test("who picked others meanwhile loses only the file whose password is missing", async () => {
  write("begun.pdf", "secret");
  for (const path of ["a.pdf", "b.pdf"]) write(path);
  page = await application.open({ hasTouch: true });
  const goOn = await holdBack(page, "**/files?path=*begun*");
  const row = page.getByRole("tabpanel", { name: "All" }).getByRole("listitem");
  // Starting from the file's own menu makes it the first one chosen, while its reading is still
  // held back.
  await row.filter({ hasText: "begun.pdf" }).getByRole("button", { name: "More" }).tap();
  await button("Merge PDF").tap();
  await file("a.pdf").tap();
  await file("b.pdf").tap();
  goOn();
  await button("Cancel").tap();
  // Of three files two are left: begun.pdf went with its unanswered question, and what was tapped
  // meanwhile stayed.
  await button("Next (2 files)").tap();
  await expect.poll(order).toEqual(["a.pdf", "b.pdf"]);
});

test("a finger that scrolls moves no file, also where a busy page hears of it late", async () => {
  for (const path of ["a.pdf", "b.pdf"]) write(path);
  page = await application.open({ isMobile: true, hasTouch: true });
  await button("More").last().tap();
  await button("Merge PDF").tap();
  for (const path of ["a.pdf", "b.pdf"]) await file(path).tap();
  await button("Next (2 files)").tap();
  await expect.poll(order).toEqual(["a.pdf", "b.pdf"]);
  const { x, y, height } = (await page.getByRole("listitem").first().boundingBox())!;
  const touch = fingersOn(await page.context().newCDPSession(page));
  const hear = await moveLate(page, height, 400);
  await touch("touchStart", [x + 150, y + 20]);
  await hear();
  await touch("touchEnd");
  // The order is read after the finger is up; had the scrolling counted as a drag, the two names
  // could have changed places.
  expect(await order()).toEqual(["a.pdf", "b.pdf"]);
});

test("the name of a file that could not be merged is offered again", async () => {
  for (const path of ["a.pdf", "gone.pdf"]) write(path);
  page = await application.open();
  await button("More").last().click();
  await button("Merge PDF").click();
  await file("a.pdf").click();
  await file("gone.pdf").click();
  await button("Next (2 files)").click();
  await expect.poll(order).toEqual(["a.pdf", "gone.pdf"]);
  // The file is deleted only after it was chosen, so that it is the merge that fails and not the
  // choice.
  rmSync(join(application.storage, "gone.pdf"));
  await button("Merge").click();
  await page.getByRole("textbox").fill("Ours");
  await button("Save").click();
  await page.getByText("Unable to merge").waitFor();
  await button("Merge").click();
  expect(await page.getByRole("textbox").inputValue()).toBe("Ours");
});

test("a result leads home, and what it opens too, where the shell is not below", async () => {
  write("a.pdf");
  page = await application.open();
  // Puts a result on the router by itself, with no merge before it, so no shell lies below. The
  // cast is needed because the model has only the path.
  const showResult = () =>
    page.evaluate((path) => {
      const fileModel = { file: { path } } as FileModel;
      stage.appRouter.replaceAll("FileSuccessRoute", { fileModel, title: "Done" });
    }, `${storagePath}/a.pdf`);

  // Lists the names of what is open; an entry without a name counts as false, so it would make the
  // comparison fail.
  const routes = () =>
    page.evaluate(() =>
      stage.appRouter.stack.state.open.map(({ content }) => "name" in content && content.name),
    );

  await showResult();
  await button("Home").click();
  await expect.poll(routes).toEqual(["ShellRoute"]);

  // The first result may still be moving out of sight.
  await showResult();
  await button("Open").last().click();
  await expect.poll(routes).toEqual(["ViewPdfRoute"]);
  await button("Back").click();
  await expect.poll(routes).toEqual(["ShellRoute"]);
});

/** Drags a row by its handle, faster than a busy page's timers come. */
async function dragByHandle(from: number, to: number): Promise<void> {
  // Timers set in this page from now on come 200 ms late. The built-in function is taken out
  // first, because `late` would otherwise call itself.
  await page.evaluate(() => {
    const { setTimeout } = globalThis;
    const late = (action: () => void, time = 0) => setTimeout(action, time + 200);
    Object.assign(globalThis, { setTimeout: late });
  });
  const handle = page.getByRole("button", { name: "Move" }).nth(from);
  const place = (await page.getByRole("listitem").nth(to).boundingBox())!;
  await handle.hover();
  await page.mouse.down();
  // A single move straight to the middle of the other row's height, with no wait between pressing
  // and letting go.
  await page.mouse.move(place.x + 20, place.y + place.height / 2);
  await page.mouse.up();
}

/** Holds a row until it can be moved, and lets it go over another one. */
async function drag(from: number, to: number): Promise<void> {
  // Both places are measured before the finger goes down, as rows may shift once one is lifted.
  const [start, end] = await Promise.all(
    [from, to].map(async (index) => {
      const box = (await page.getByRole("listitem").nth(index).boundingBox())!;
      return [box.x + box.width / 2, box.y + box.height / 2] as const;
    }),
  );
  const touch = fingersOn(await page.context().newCDPSession(page));
  await touch("touchStart", start);
  // Moving before the row is lifted would be scrolling, which moves no file.
  await page.locator("[data-lifted]").waitFor();
  await touch("touchMove", end);
  await touch("touchEnd");
}
