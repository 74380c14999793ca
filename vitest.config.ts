import { defineConfig } from "vitest/config";
import { findBrowser } from "./scripts/browser.mjs";

export default defineConfig({
  test: {
    include: ["packages/*/test/**/*.test.{ts,tsx}", "tools/test/**/*.test.ts"],
    // A busy machine is slow, not wrong.
    testTimeout: 60_000,
    hookTimeout: 60_000,
    env: { PAPERLON_CHROMIUM: (await findBrowser()) ?? "" },
  },
});
