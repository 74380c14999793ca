/*
 * Opens documents as a page does, against a host in a process of its own and a played LibreOffice.
 * The tests compare the error code that reaches the page, and what the process has printed into
 * the shared array.
 */
import { writeFileSync } from "node:fs";
import { join } from "node:path";
import { type FileError, type OfficeError, office } from "@paperlon/platform";
import { afterEach, beforeEach, expect, it } from "vitest";
import { installOffice } from "../../../../tools/testing/office/install-office.ts";
import { openPage, type Phone, startPhone } from "../../../../tools/testing/phone.ts";
import { startProcess } from "../start-process.ts";

let phone: Phone;
let output: string[];
/** Where what plays LibreOffice lies. */
let program: string;

beforeEach(async () => {
  // The array has to be new before the phone starts, as the process is given this very one.
  output = [];
  phone = await startPhone((options) => startProcess(options, { output }));
  openPage(phone);
  program = installOffice(phone.settings);
});
afterEach(() => phone.end());

/** Opens a document with this text, and tells why it is not shown. */
async function open(text: string, onFetch = () => {}): Promise<string> {
  writeFileSync(join(phone.storage, "a.doc"), text);
  return office.toPdf("/storage/emulated/0/a.doc", { onFetch }).then(
    () => "",
    ({ code }: OfficeError | FileError) => code,
  );
}

it("prints why LibreOffice doesn't start, and nothing of documents", async () => {
  expect(await open("refuse")).toBe("unreadable");
  // A LibreOffice that already runs keeps its old program. The crash ends it, so "a" needs a new
  // start, which throws.
  writeFileSync(join(program, "soffice.cjs"), "throw new Error('It finds no fonts')");
  expect(await open("crash")).toBe("unreadable");
  expect(await open("a")).toBe("failed");
  await expect.poll(() => output.join()).toContain("It finds no fonts");
  expect(output.join()).not.toContain("could not be loaded");
});

it("tells when the host ends before the document is ready", async () => {
  // The document never gets ready by itself, so closing the host during the fetch decides the
  // answer.
  expect(await open("hang", () => void phone.host.close())).toBe("unreachable");
});
