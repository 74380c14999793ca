/*
 * Lays a result out on paper and saves it as a PDF. The nodes first become blocks, which Paper
 * writes one after the other: paragraphs as lines broken to the width, tables in columns or, where
 * there are too many of these, as paragraphs. Paper keeps the current page and the height reached
 * on it, and writing moves both on, so blocks have to come in reading order. The document is
 * turned into bytes only after the last one.
 */
import {
  PdfColor,
  PdfDocument,
  type PdfFont,
  PdfFontStack,
  type PdfFontStyle,
  type PdfGraphics,
  PdfPageSettings,
  PdfPen,
  PdfPoint,
  PdfStandardFont,
} from "@paperlon/engine";
import { type FileInfo, letterSources } from "@paperlon/platform";
import { runsLeft } from "@paperlon/viewer/tasks";
import { FilePathManager } from "../../documents/store/file-path-manager.ts";
import type { HtmlNode } from "../service/read-html.ts";
import { cellPadding, findColumns } from "./table-columns.ts";
import {
  type Paragraph,
  plain,
  readRuns,
  type TextBlock,
  type TextTable,
  toBlocks,
} from "./text-blocks.ts";
import { type FindFont, layOutLines, type TextLine } from "./text-lines.ts";

export interface ResultFile {
  readonly nodes: readonly HtmlNode[];
  /** Without its ending. */
  readonly fileName: string;
}

/** Writes a text into a new PDF in the Download folder, on as many pages as it takes. */
export async function writeResult({ nodes, fileName }: ResultFile): Promise<FileInfo> {
  const document = new PdfDocument();
  // Comes before any writing, since #fontsOf builds its font stacks from these sources.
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

const cellSize = 10;

/** Between the rows of a table. */
const rule = new PdfPen(new PdfColor(200, 200, 200), { width: 0.5 });

/** Pages that are filled from top to bottom. */
class Paper {
  readonly #document: PdfDocument;
  readonly #settings = new PdfPageSettings();
  readonly #text: string;
  readonly #fonts = new Map<string, PdfFont>();
  /**
   * Set by #addPage, which the constructor calls, so there is a page even without blocks.
   */
  #graphics!: PdfGraphics;
  /**
   * Grows downwards from the top of the free area; 0 stands for a page on which nothing has been
   * written yet.
   */
  #y = 0;
  #isBelowHeading = false;

  constructor(document: PdfDocument, blocks: readonly TextBlock[]) {
    this.#document = document;
    this.#settings.setMargins(margin);
    this.#text = blocks.map(joinText).join("\n");
    this.#addPage();
  }

  write(block: TextBlock): void {
    // The first block on a page gets no space above it. Below a heading, a plain paragraph stands
    // 3 points away instead of its own 7.
    if (this.#y > 0) this.#y += this.#isBelowHeading ? headingSpace : block.space;
    if ("rows" in block) this.#writeTable(block);
    else this.#writeParagraph(block);
  }

  #writeParagraph({ runs, marker, size, indent }: Paragraph): void {
    const { width } = this.#graphics.clientSize;
    const findFont = this.#fontsOf(size);
    // A paragraph that is bold throughout counts as a heading too. At size 15 it asks for 3 * 1.5
    // * 15 = 67.5 points, or else begins on a new page.
    const isHeading = runs.every(({ isBold }) => isBold);
    // A heading stays with what follows.
    this.#needRoom((isHeading ? 3 : 1) * lineStep * size);
    const lines = layOutLines(runs, findFont, width - indent);
    if (marker) {
      const { isToLeft } = lines[0];
      // Digits and points have no strong direction of their own, so the right-to-left mark makes
      // "1." run like the text beside it.
      const text = isToLeft ? `\u200f${marker}` : marker;
      const [line] = layOutLines([{ ...plain, text }], findFont);
      // With an indent of 18 the marker begins 4 points from the edge, at the left or, for text
      // that runs to the left, at the right.
      this.#draw({ ...line, isToLeft }, indent - markerRoom, width - indent + markerRoom);
    }
    for (const line of lines) {
      // Asked for each line, because a paragraph can be longer than what is left of the page.
      this.#needRoom(lineStep * size);
      this.#draw(line, indent, width - indent);
      this.#y += lineStep * size;
    }
    this.#isBelowHeading = isHeading;
  }

  #writeTable(table: TextTable): void {
    const { rows, indent } = table;
    const { width } = this.#graphics.clientSize;
    const findFont = this.#fontsOf(cellSize);
    const columns = findColumns(rows, findFont, width - indent);
    if (!columns) {
      // Each row becomes a line of its own, with " | " between its cells.
      this.#writeParagraph({ ...plain, runs: readRuns(table), indent, marker: "" });
      return;
    }
    const isToLeft = runsLeft(joinText(table));
    // Mirrors the table where its text runs to the left. With a width of 400 and no indent, a
    // column at 5 that is 100 wide begins at 295 instead of 5.
    const findLeft = (start: number, length: number) =>
      isToLeft ? width - indent - start - length : indent + start;
    const drawRule = () => {
      // The last column tells how wide the table is: rooms of 50 and 80 start at 5 and 65, so the
      // rule is 65 + 80 + 5 = 150 long.
      const { start, room } = columns.at(-1)!;
      const length = start + room + cellPadding;
      const left = findLeft(0, length);
      const [from, to] = [left, left + length].map((x) => new PdfPoint(x, this.#y));
      this.#graphics.drawLine(rule, from, to);
    };
    for (const row of rows) {
      const cells = row.map((cell, column) => layOutLines(cell, findFont, columns[column].room));
      // A row of empty cells still takes one line. A row of nine lines needs 5 + 6 * 15 = 95 free
      // points to begin, and the rest may run over.
      const lineCount = Math.max(1, ...cells.map((lines) => lines.length));
      // Only long rows go on on the next page.
      this.#needRoom(cellPadding + Math.min(lineCount, 6) * lineStep * cellSize);
      drawRule();
      this.#y += cellPadding;
      // Goes line by line across all columns, not cell by cell, so that a new page begins at the
      // same line for the whole row. Shorter cells have no line left at some index and are
      // skipped.
      for (let index = 0; index < lineCount; index++) {
        this.#needRoom(lineStep * cellSize);
        for (const [column, { [index]: line }] of cells.entries()) {
          const { start, room } = columns[column];
          const left = findLeft(start, room);
          if (line) this.#draw(line, left, left + room);
        }
        this.#y += lineStep * cellSize;
      }
    }
    drawRule();
    this.#y += cellPadding;
    this.#isBelowHeading = false;
  }

  #draw({ parts, isToLeft }: TextLine, left: number, right: number): void {
    for (const { text, font, start, width } of parts) {
      // A part's start counts from where reading begins. With right at 300, a part that starts at
      // 40 and is 60 wide is drawn at 200.
      const x = isToLeft ? right - start - width : left + start;
      // Letters of all fonts stand on one line.
      const y = this.#y + font.size - font.baseline;
      this.#graphics.drawString(text, font, { location: new PdfPoint(x, y) });
    }
  }

  /**
   * May replace #graphics and set #y back to 0, so it has to run before anything is drawn at #y.
   */
  #needRoom(height: number): void {
    if (this.#y + height > this.#graphics.clientSize.height) this.#addPage();
  }

  #addPage(): void {
    this.#graphics = this.#document.pages.add(this.#settings).graphics;
    this.#y = 0;
  }

  /** Those that have the letters of the whole text, so that it looks the same everywhere. */
  #fontsOf(size: number): FindFont {
    return ({ isBold, isItalic }) => {
      // Size and style are enough as a key because the text that the fonts are chosen for stays
      // the same for the whole document.
      const key = `${size} ${isBold} ${isItalic}`;
      let font = this.#fonts.get(key);
      if (!font) {
        const multiStyle: PdfFontStyle[] = isBold ? ["bold"] : [];
        if (isItalic) multiStyle.push("italic");
        const own = new PdfStandardFont("helvetica", size, { multiStyle });
        font = new PdfFontStack(own, this.#document.fallbackFonts).forText(this.#text);
        this.#fonts.set(key, font);
      }
      return font;
    };
  }
}

/**
 * Includes the markers and the separators between cells, so the fonts are chosen with these in
 * mind too.
 */
function joinText(block: TextBlock): string {
  return readRuns(block)
    .map(({ text }) => text)
    .join("");
}
