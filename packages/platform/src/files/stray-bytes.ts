// Names on a disk may hold bytes that are no UTF-8, and paths are texts here. The host makes a
// character of each such byte: U+F780 to U+F7FF, whose last eight bits are the byte.
const strays = /([\uf780-\uf7ff]+)/;

const western = new TextDecoder("windows-1252");

/** A path or name as people read it. Bytes that are no UTF-8 mostly come from a Western encoding. */
export function readable(path: string): string {
  return splitStrays(path)
    .map((part) => (typeof part === "string" ? part : western.decode(part)))
    .join("");
}

/** The texts in a path, with the stray bytes between them. */
export function splitStrays(path: string): (string | Uint8Array)[] {
  if (!strays.test(path)) return [path];
  return path
    .split(strays)
    .map((part, index) =>
      index % 2 === 0 ? part : Uint8Array.from(part, (stray) => stray.charCodeAt(0) & 0xff),
    );
}
