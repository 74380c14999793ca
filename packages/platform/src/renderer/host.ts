import { createRequire } from "node:module";
import { basename, dirname, join } from "node:path";
import type { FastifyInstance } from "fastify";
import { type FontLanguage, fontAddress } from "./messages.ts";

const fontFiles: Readonly<Record<FontLanguage, string>> = {
  sc: "NotoSansHans-Regular.otf",
  tc: "NotoSansHant-Regular.otf",
  jp: "NotoSansJP-Regular.otf",
  kr: "NotoSansKR-Regular.otf",
};

/** Gives the path of the font in which texts of a language are shown when their file has none. */
export function findFont(language: FontLanguage): string {
  const { resolve } = createRequire(import.meta.url);
  const script = resolve(`@embedpdf/fonts-${language}`);
  return join(dirname(script), "../fonts", fontFiles[language]);
}

/** Serves the fonts from where they are installed: they are too large to be part of each build. */
export function serveFonts(host: FastifyInstance): void {
  for (const language of Object.keys(fontFiles) as FontLanguage[]) {
    const path = findFont(language);
    host.get(fontAddress(language), (_, reply) => reply.sendFile(basename(path), dirname(path)));
  }
}
