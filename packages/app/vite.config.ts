import { readFileSync } from "node:fs";
import { defineConfig, type Plugin } from "vite";

// Whoever starts the application has no use for a report on a slow build.
const rolldownOptions = { checks: { bundlerTimings: false } };

/** Colours the icon, which browsers show outside the page, like everything in it. */
const icon: Plugin = {
  name: "icon",
  generateBundle() {
    const read = (file: string) => readFileSync(new URL(file, import.meta.url), "utf8");
    const [, brand] = /--brand: (#\w+);/.exec(read("src/theme/tokens.css"))!;
    const source = read("public/icon.svg").replaceAll("currentColor", brand);
    this.emitFile({ type: "asset", fileName: "icon.svg", source });
  },
};

export default defineConfig(({ command }) => {
  // Tests have an environment of their own, but what they build is what people use.
  if (command === "build") process.env.NODE_ENV = "production";
  return {
    plugins: [icon],
    build: {
      target: "es2023",
      // A part that was not loaded gets a second try, but its own styles would get none.
      cssCodeSplit: false,
      // The page comes from this machine, where one large file is as quick as many.
      chunkSizeWarningLimit: 10_000,
      rolldownOptions,
    },
    worker: { rolldownOptions },
  };
});
