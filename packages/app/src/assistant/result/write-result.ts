import {
  PdfDocument,
  type PdfFont,
  PdfFontStack,
  type PdfGraphics,
  PdfPageSettings,
  PdfPoint,
  PdfStandardFont,
} from "@paperlon/engine";
import { type FileInfo, letterSources } from "@paperlon/platform";
import { breakLines, runsLeft } from "@paperlon/viewer/tasks";
import { FilePathManager } from "../../documents/store/file-path-manager.ts";
import type { HtmlNode } from "../service/read-html.ts";
import { type TextBlock, toBlocks } from "./text-blocks.ts";

export interface ResultFile {
  readonly nodes: readonly HtmlNode[];
  /** Without its ending. */
  readonly fileName: string;
}

/** Writes a text into a new PDF in the Download folder, on as many pages as it takes. */
export async function writeResult({ nodes, fileName }: ResultFile): Promise<FileInfo> {
  const document = new PdfDocument();
  document.fallbackFonts.use(letterSources);
  const blocks = toBlocks(nodes);
  const paper = new Paper(document, blocks);
  for (const block of blocks) paper.write(block);
  return FilePathManager.saveBytesToDownloads(document.saveSync(), `${fileName}.pdf`);
}

/** The free edges of a page, in points. */
const margin = 56;

/** From one line to the next, in sizes of the font. */
const lineStep = 1.5;

/** Between a heading and what it is for, in points. */
const headingSpace = 3;

/** How far before its text a marker stands, in points. */
const markerRoom = 14;

/** Pages that are filled from top to bottom. */
class Paper {
  readonly #document: PdfDocument;
  readonly #settings = new PdfPageSettings();
  readonly #text: string;
  readonly #fonts = new Map<string, PdfFont>();
  #graphics!: PdfGraphics;
  #y = 0;
  #isBelowHeading = false;

  constructor(document: PdfDocument, blocks: readonly TextBlock[]) {
    this.#document = document;
    this.#settings.setMargins(margin);
    this.#text = blocks.map(({ text, marker }) => `${marker}${text}`).join("\n");
    this.#addPage();
  }

  write({ text, marker, size, isBold, space, indent }: TextBlock): void {
    const font = this.#findFont(size, isBold);
    const { width, height } = this.#graphics.clientSize;
    const isToLeft = runsLeft(text);
    const draw = (line: string, start: number) => {
      const x = isToLeft ? width - start - font.measureString(line).width : start;
      this.#graphics.drawString(line, font, { location: new PdfPoint(x, this.#y) });
    };
    const measure = measureGrowing(font);
    const fits = (line: string) => measure(line) <= width - indent;
    const lines = text.split("\n").flatMap((line) => breakLines(line, fits));

    if (this.#y > 0) this.#y += this.#isBelowHeading ? headingSpace : space;
    this.#isBelowHeading = isBold;
    // A heading stays with what follows.
    const needed = isBold ? 3 : 1;
    if (this.#y + needed * lineStep * size > height) this.#addPage();
    if (marker) draw(isToLeft ? `\u200f${marker}` : marker, indent - markerRoom);
    for (const line of lines) {
      if (this.#y + lineStep * size > height) this.#addPage();
      if (line !== "") draw(line, indent);
      this.#y += lineStep * size;
    }
  }

  #addPage(): void {
    this.#graphics = this.#document.pages.add(this.#settings).graphics;
    this.#y = 0;
  }

  /** One that has the letters of the whole text, so that it looks the same everywhere. */
  #findFont(size: number, isBold: boolean): PdfFont {
    const key = `${size} ${isBold}`;
    let font = this.#fonts.get(key);
    if (!font) {
      const style = isBold ? "bold" : "regular";
      const own = new PdfStandardFont("helvetica", size, { style });
      font = new PdfFontStack(own, this.#document.fallbackFonts).forText(this.#text);
      this.#fonts.set(key, font);
    }
    return font;
  }
}

/** Measures a line as words are added to it, which takes long where that looks at all letters each time. */
function measureGrowing(font: PdfFont): (line: string) => number {
  let last = "";
  let width = 0;
  return (line) => {
    if (!line.startsWith(last)) {
      last = "";
      width = 0;
    }
    width += font.measureString(line.slice(last.length)).width;
    last = line;
    return width;
  };
}
