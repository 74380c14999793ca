import { type FontName, fontAddress } from "./messages.ts";

/** Gives a font for texts whose own fonts lack letters; undefined when it can't be read. Only for workers. */
export function readCommonFont(): Uint8Array | undefined {
  try {
    return readFont("common");
  } catch {
    return undefined;
  }
}

/** Reads one of the host's fonts. Only for workers: they wait for it, since they are in the middle of a page. */
export function readFont(name: FontName): Uint8Array {
  const request = new XMLHttpRequest();
  request.open("GET", fontAddress(name), false);
  request.responseType = "arraybuffer";
  request.send();
  if (request.status !== 200) throw new Error(`No font "${name}": ${request.status}.`);
  return new Uint8Array(request.response);
}
