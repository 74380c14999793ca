import { drawLetters } from "./draw-letters.ts";
import { type FontName, fontAddress } from "./messages.ts";

/** Where documents get letters from that the fonts of a text lack. Only for workers. */
export const letterSources = {
  readFont(): Uint8Array | undefined {
    try {
      return readFont("common");
    } catch {
      // Then all such letters are drawn.
      return undefined;
    }
  },
  drawLetters,
};

/** Reads one of the host's fonts. Only for workers: they wait for it, since they are in the middle of a page. */
export function readFont(name: FontName): Uint8Array {
  const request = new XMLHttpRequest();
  request.open("GET", fontAddress(name), false);
  request.responseType = "arraybuffer";
  request.send();
  if (request.status !== 200) throw new Error(`No font "${name}": ${request.status}.`);
  return new Uint8Array(request.response);
}
