/*
 * Runs the fetch of an OfficePackage against a small script that plays npm. The script writes a
 * soffice.wasm of a chosen size, prints a report and ends with a chosen code, and the tests check
 * the resulting error or the files left. Settings lie in a temporary folder that is removed after
 * each test.
 */
import { chmodSync, mkdtempSync, readdirSync, rmSync, statSync, truncateSync } from "node:fs";
import { rename } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { writeInto } from "../../../../tools/testing/files.ts";
import { installOffice } from "../../../../tools/testing/office/install-office.ts";
import { fullSize, OfficePackage } from "../../src/office/office-package.ts";

vi.mock("node:fs/promises", { spy: true });

let settings: string;

beforeEach(() => {
  settings = mkdtempSync(join(tmpdir(), "paperlon-package-"));
});
afterEach(() => {
  vi.unstubAllEnvs();
  rmSync(settings, { recursive: true });
});

interface Fetch {
  /** How many bytes of LibreOffice npm writes. */
  size?: number;
  report?: string;
  code?: number;
}

/** Has what plays npm fetch LibreOffice. */
async function fetchOffice({ size = 0, report = "", code = 0 }: Fetch): Promise<void> {
  // The first line names the running Node by its full path, because PATH will no longer lead to
  // it. Truncating an empty file to a larger size gives it that length without writing the bytes.
  const npm = `#!${process.execPath}
    const { mkdirSync, writeFileSync, truncateSync } = require("node:fs");
    const folder = "node_modules/@matbee/libreoffice-converter/wasm";
    mkdirSync(folder, { recursive: true });
    writeFileSync(folder + "/soffice.wasm", "");
    truncateSync(folder + "/soffice.wasm", ${size});
    process.stdout.write(${JSON.stringify(report)});
    process.exitCode = ${code};`;
  chmodSync(writeInto(settings, "bin/npm", npm), 0o700);
  // PATH holds nothing but this folder, so a search for npm finds the script and not the real one.
  vi.stubEnv("PATH", join(settings, "bin"));
  await new OfficePackage(join(settings, "office")).fetch();
}

// A short file means "full" even though npm ends with 0, and an empty report with 0 still counts
// as "unavailable".
it.each<[string, Fetch, string]>([
  ["cuts files off", { size: 1000, report: '{ "added": 15 }' }, "full"],
  ["finds no room", { report: '{ "error": { "code": "ENOSPC" } }', code: 228 }, "full"],
  ["finds no network", { report: '{ "error": { "code": "ENOTFOUND" } }', code: 1 }, "unavailable"],
  ["gives up without a word", {}, "unavailable"],
])("tells why there is no LibreOffice where npm %s, and leaves nothing", async (_, fetch, code) => {
  await expect(fetchOffice(fetch)).rejects.toMatchObject({ code });
  expect(readdirSync(join(settings, "office"))).toEqual([]);
});

it("fetches LibreOffice again where it was cut off before", async () => {
  const program = join(installOffice(settings), "soffice.wasm");
  // A file of 1000 bytes is there but not whole, so its mere existence must not stop the fetch.
  truncateSync(program, 1000);
  await fetchOffice({ size: fullSize });
  expect(statSync(program).size).toBe(fullSize);
});

it("keeps what it has fetched where Windows holds it back for a moment", async () => {
  const { platform } = process;
  // Registered before the platform changes, so it is put back even when the test fails.
  onTestFinished(() => void Object.defineProperty(process, "platform", { value: platform }));
  Object.defineProperty(process, "platform", { value: "win32" });
  // Node takes its shell from comspec when the platform is win32.
  vi.stubEnv("comspec", "/bin/sh");
  // The first rename fails and later ones are real. A fetch that gave up at once would reject and
  // fail the test.
  vi.mocked(rename).mockRejectedValueOnce(Object.assign(new Error("EPERM"), { code: "EPERM" }));
  await fetchOffice({ size: fullSize });
});
