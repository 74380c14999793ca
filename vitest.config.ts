import { defineConfig } from "vitest/config";
import { findBrowser } from "./scripts/browser.mjs";

export default defineConfig({
  test: {
    include: ["packages/*/test/**/*.test.{ts,tsx}", "tools/test/**/*.test.ts"],
    env: { PAPERLON_CHROMIUM: (await findBrowser()) ?? "" },
  },
});
