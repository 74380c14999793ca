import { readdirSync, readFileSync } from "node:fs";
import { defineConfig, type Plugin } from "vite";
import { createLocalizations } from "./src/l10n/app-localizations.ts";
import { localeNames, locales } from "./src/l10n/locales.ts";

// Whoever starts the application has no use for a report on a slow build.
const rolldownOptions = { checks: { bundlerTimings: false } };

const read = (file: string) => readFileSync(new URL(file, import.meta.url), "utf8");

/** Colours the icons, which the system shows outside the page, like everything in it. */
const icons: Plugin = {
  name: "icons",
  generateBundle() {
    const [, brand] = /--brand: (#\w+);/.exec(read("src/theme/tokens.css"))!;
    for (const fileName of readdirSync(new URL("public", import.meta.url))) {
      const source = read(`public/${fileName}`).replaceAll("currentColor", brand);
      this.emitFile({ type: "asset", fileName, source });
    }
  },
};

/** Writes what the system is told of the installed application, in each of its languages. */
const manifests: Plugin = {
  name: "manifests",
  async generateBundle() {
    for (const locale of localeNames) {
      const tr = createLocalizations(locale, await locales[locale]());
      const manifest = {
        ...JSON.parse(read("manifest.json")),
        lang: tr.languageTag,
        dir: tr.isRightToLeft ? "rtl" : "ltr",
        shortcuts: [
          shortcut("view_files", tr.viewFiles, "/view-files.svg"),
          shortcut("uninstall", tr.uninstall, "/remove.svg"),
        ],
      };
      const source = JSON.stringify(manifest);
      this.emitFile({ type: "asset", fileName: `${tr.languageTag}.webmanifest`, source });
    }
  },
};

function shortcut(type: string, name: string, icon: string) {
  const icons = [{ src: icon, sizes: "any", type: "image/svg+xml" }];
  return { name, url: `/?shortcut=${type}`, icons };
}

export default defineConfig(({ command }) => {
  // Tests have an environment of their own, but what they build is what people use.
  if (command === "build") process.env.NODE_ENV = "production";
  return {
    plugins: [icons, manifests],
    build: {
      target: "es2023",
      // The page comes from this machine, where one large file is as quick as many.
      chunkSizeWarningLimit: 10_000,
      rolldownOptions,
    },
    worker: { rolldownOptions },
  };
});
