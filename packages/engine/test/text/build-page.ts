import { buildFile, stream } from "../../../../tools/testing/build-file.ts";

export interface PageParts {
  /** The entries of the page's /Font; without any /F is Helvetica. */
  fonts?: string;
  /** Further entries of the page's resources. */
  resources?: string;
  /** Further entries of the page. */
  entries?: string;
  /** Further objects, from number 5 on. */
  objects?: readonly string[];
}

/** A file with one page of 300 by 200 points. */
export function buildPage(content: string, parts: PageParts = {}): Uint8Array {
  const {
    fonts = "/F<</Type/Font/Subtype/Type1/BaseFont/Helvetica/Encoding/WinAnsiEncoding>>",
    objects = [],
  } = parts;
  return buildFile([
    "<</Type/Catalog/Pages 2 0 R>>",
    "<</Type/Pages/Count 1/Kids[3 0 R]/MediaBox[0 0 300 200]>>",
    `<</Type/Page/Parent 2 0 R/Contents 4 0 R/Resources<</Font<<${fonts}>>${parts.resources ?? ""}>>` +
      `${parts.entries ?? ""}>>`,
    stream("", content),
    ...objects,
  ]);
}

/** The UTF-16 units of a text in hexadecimal digits. */
export function toHex(text: string): string {
  return Buffer.from(text, "utf16le").swap16().toString("hex");
}
