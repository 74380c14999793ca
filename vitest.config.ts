import { fileURLToPath } from "node:url";
import { defineConfig } from "vitest/config";
import { findBrowser } from "./scripts/browser.mjs";

export default defineConfig({
  test: {
    globalSetup: "tools/testing/run-folder.ts",
    // What a browser or another process is about to do may take its time on a busy machine.
    expect: { poll: { timeout: 20_000 } },
    include: ["packages/*/test/**/*.test.{ts,tsx}", "tools/test/**/*.test.ts"],
    // A busy machine is slow, not wrong.
    testTimeout: 60_000,
    // Some files begin with a build.
    hookTimeout: 120_000,
    env: {
      PAPERLON_CHROMIUM: (await findBrowser()) ?? "",
      // Its letters are the same on every Linux. Other systems have their own, and those of PDF files.
      FONTCONFIG_FILE: fileURLToPath(new URL("tools/testing/fonts.conf", import.meta.url)),
    },
  },
});
