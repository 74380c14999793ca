import { createRequire } from "node:module";
import { basename, dirname, join } from "node:path";
import type { FastifyInstance } from "fastify";
import { type FontName, fontAddress } from "./messages.ts";

/** A file of each font's package, and where the font lies beside it. */
const fontFiles: Readonly<Record<FontName, readonly [module: string, file: string]>> = {
  sc: ["@embedpdf/fonts-sc", "../fonts/NotoSansHans-Regular.otf"],
  tc: ["@embedpdf/fonts-tc", "../fonts/NotoSansHant-Regular.otf"],
  jp: ["@embedpdf/fonts-jp", "../fonts/NotoSansJP-Regular.otf"],
  kr: ["@embedpdf/fonts-kr", "../fonts/NotoSansKR-Regular.otf"],
  common: ["dejavu-fonts-ttf/package.json", "ttf/DejaVuSans.ttf"],
};

export function findFont(name: FontName): string {
  const { resolve } = createRequire(import.meta.url);
  const [module, file] = fontFiles[name];
  return join(dirname(resolve(module)), file);
}

/** Serves the fonts from where they are installed: they are too large to be part of each build. */
export function serveFonts(host: FastifyInstance): void {
  for (const name of Object.keys(fontFiles) as FontName[]) {
    const path = findFont(name);
    host.get(fontAddress(name), (_, reply) => reply.sendFile(basename(path), dirname(path)));
  }
}
