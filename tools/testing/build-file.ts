import { latin1Bytes } from "../../packages/engine/src/bytes.ts";

/** A stream object; `data` has one character a byte. */
export function stream(entries: string, data: string): string {
  return `<<${entries}/Length ${data.length}>>stream\n${data}\nendstream`;
}

/** A file of the given objects, numbered from 1. The first is the catalog. */
export function buildFile(objects: readonly string[], trailerEntries = ""): Uint8Array {
  let file = "%PDF-1.7\n";
  const rows = objects.map((object, index) => {
    const row = `${String(file.length).padStart(10, "0")} 00000 n \n`;
    file += `${index + 1} 0 obj\n${object}\nendobj\n`;
    return row;
  });
  const size = objects.length + 1;
  const table = `xref\n0 ${size}\n0000000000 65535 f \n${rows.join("")}`;
  const trailer = `trailer\n<</Size ${size}/Root 1 0 R${trailerEntries}>>\n`;
  return latin1Bytes(`${file}${table}${trailer}startxref\n${file.length}\n%%EOF\n`);
}
