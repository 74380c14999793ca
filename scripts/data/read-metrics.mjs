import { readFileSync } from "node:fs";
import { join } from "node:path";

/** The glyphs of a standard font by its metrics file. Those without a code of their own have -1. */
export function readMetrics(folder, font) {
  const text = readFileSync(join(folder, `${font}.afm`), "latin1");
  const lines = text.matchAll(/^C (-?\d+) ; WX (\d+) ; N (\S+) ;/gm);
  return Array.from(lines, ([, code, width, name]) => ({ code: +code, width: +width, name }));
}
