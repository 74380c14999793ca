/*
 * Taps through the application's screens for locking and unlocking a PDF and checks the outcome on
 * disk. One application serves all the tests, so they share its storage, and each test writes the
 * files that it needs before it opens a page. The helpers work on whatever page was assigned last,
 * so a test has to set it before it taps or types. What a screen reports is then compared with the
 * stored file, opened with the password that should fit.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { buildForm, widget } from "../../../../tools/testing/build-form.ts";
import { makePdf, writeInto } from "../../../../tools/testing/files.ts";
import { RenderedFile } from "../../../../tools/testing/renderer.ts";
import { type Application, startApplication } from "../application.ts";

let application: Application;
let page: Page;

beforeAll(async () => {
  application = await startApplication();
});
afterAll(() => application.close());

const write = (path: string, password?: string) =>
  writeInto(application.storage, path, makePdf([path], password));
/**
 * Reads the disk anew at each call, so it sees what the application has just saved. Opening
 * without a password succeeds only when the lock is gone.
 */
const open = (path: string, password?: string) =>
  new RenderedFile(readFileSync(join(application.storage, path)), password);

/**
 * The exact match keeps "More" from also finding "More, a.pdf". It has no effect on regular
 * expressions, which bring their own anchors.
 */
const button = (name: string | RegExp) => page.getByRole("button", { name, exact: true });
const enter = async (password: string) => {
  await page.getByRole("textbox", { name: "Password" }).fill(password);
  await button("Confirm").tap();
};

test("a document is locked with the tool, and unlocked from where it is read", async () => {
  write("a.pdf");
  write("locked.pdf", "secret");
  page = await application.open({ hasTouch: true });
  await button("More").last().tap();
  await button("Lock PDF").tap();
  // Waits until the list is there; otherwise the count of zero below could be met by a list that
  // is still empty.
  await button(/^a\.pdf/).waitFor();
  // Which ones are locked already is found out meanwhile.
  await expect.poll(() => button(/^locked\.pdf/).count()).toBe(0);
  await button(/^a\.pdf/).tap();
  await enter("pässwörd");
  await page.getByText("Lock PDF Successfully!").waitFor();
  expect(open("a.pdf", "pässwörd").pageCount).toBe(1);
  // Also where a phone shows everything twice as large, people read which file it is.
  await page.setViewportSize({ width: 180, height: 400 });
  const name = page.locator("main", { hasText: "Lock PDF Successfully!" }).locator("bdi").first();
  expect((await name.boundingBox())!.height).toBeGreaterThan(12);
  // Back to twice the width, so that the rest runs on a screen of ordinary size.
  await page.setViewportSize({ width: 360, height: 800 });

  await button("Open").tap();
  await enter("pässwörd");
  await page.getByText("1/1", { exact: true }).waitFor();
  await button("More").tap();
  await button("Unlock PDF").tap();
  await enter("pässwörd");
  await page.getByText("Unlock PDF Successfully!").waitFor();
  expect(open("a.pdf").pageCount).toBe(1);
  await button("Home").tap();
  await page.getByRole("navigation").waitFor();
});

test("a signed document keeps its signature unless the user gives it up", async () => {
  const form = buildForm({
    form: "/SigFlags 3",
    objects: [
      widget("/FT/Sig/T(Tenant)/V 6 0 R"),
      "<</Type/Sig/Filter/Adobe.PPKLite/ByteRange[0 0000 0000 99]/Contents<0102>>>",
    ],
  });
  const signed = Buffer.from(form);
  const place = signed.indexOf("<0102>");
  // The hex string with its brackets is six characters long, so the gap in the signed bytes ends
  // at place + 6. Padding to four digits keeps the length: a place of 812 turns "0000 0000" into
  // "0812 0818", and no offset in the file moves.
  const range = [place, place + 6].map((offset) => `${offset}`.padStart(4, "0"));
  signed.write(range.join(" "), signed.indexOf("0000 0000 99"));
  writeInto(application.storage, "lease.pdf", signed);
  page = await application.open({ hasTouch: true });
  // Goes as far as the warning about the signature and leaves the answer to the caller, who either
  // cancels or taps "Lock PDF" again.
  const lock = async () => {
    await button("More, lease.pdf").first().tap();
    await button("Lock PDF").tap();
    await enter("secret");
    await page.getByRole("textbox").waitFor({ state: "detached" });
    await page.getByText(/signature .* no longer be valid/).waitFor();
  };
  await lock();
  await button("Cancel").tap();
  await page.getByRole("dialog").waitFor({ state: "detached" });
  expect(readFileSync(join(application.storage, "lease.pdf")).equals(signed)).toBe(true);

  await lock();
  await button("Lock PDF").tap();
  await page.getByText("Lock PDF Successfully!").waitFor();
  expect(open("lease.pdf", "secret").pageCount).toBe(1);

  // Now there is none to lose.
  await button("Home").tap();
  await button("More, lease.pdf").first().tap();
  await button("Unlock PDF").tap();
  await enter("secret");
  await page.getByText("Unlock PDF Successfully!").waitFor();
});

test("a document that can't be locked is named, and stays as it is", async () => {
  write("a.pdf");
  page = await application.open({ hasTouch: true });
  await button("More, a.pdf").first().tap();
  await button("Lock PDF").tap();
  // Somebody else is faster.
  write("a.pdf", "secret");
  await enter("another");
  await page.getByText(/^An error occurred: .*a\.pdf/).waitFor();
  // The password of the other writer still opens the file, so the failed attempt has not replaced
  // it.
  expect(open("a.pdf", "secret").pageCount).toBe(1);
});
