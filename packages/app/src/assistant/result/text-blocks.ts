import type { HtmlElement, HtmlElementName, HtmlNode } from "../service/read-html.ts";

/** What stands below each other on paper. */
export type TextBlock = Paragraph | TextTable;

/** A paragraph, a heading or the like. */
export interface Paragraph extends Look {
  /** Their own line breaks stay. */
  readonly runs: readonly TextRun[];
  /** Stands before its first line. */
  readonly marker: string;
}

export interface TextTable {
  /** Each row with the text of its cells. */
  readonly rows: readonly (readonly (readonly TextRun[])[])[];
  readonly space: number;
  readonly indent: number;
}

/** Letters that look alike. */
export interface TextRun extends LetterStyle {
  readonly text: string;
}

export interface LetterStyle {
  readonly isBold: boolean;
  readonly isItalic: boolean;
}

/** Lengths are points. */
interface Look extends LetterStyle {
  readonly size: number;
  /** What is free above. */
  readonly space: number;
  readonly indent: number;
  /** Whether its blanks stay as they are. */
  readonly isVerbatim: boolean;
}

export const plain: Look = {
  size: 11,
  isBold: false,
  isItalic: false,
  space: 7,
  indent: 0,
  isVerbatim: false,
};

const looks: Partial<Record<HtmlElementName, Partial<Look>>> = {
  h1: { size: 20, isBold: true, space: 18 },
  h2: { size: 15, isBold: true, space: 14 },
  h3: { size: 12, isBold: true, space: 13 },
  li: { space: 4 },
  pre: { isVerbatim: true },
  b: { isBold: true },
  th: { isBold: true },
  i: { isItalic: true },
};

/** What stands further in than the text around it, and how far. */
const indented = new Set<HtmlElementName>(["ul", "ol", "blockquote"]);
const indent = 18;

/** What is part of a line. */
const inline = new Set<HtmlElementName>(["b", "i", "u", "s", "sub", "sup"]);

/** Small digits have letters of their own, without which ten to the sixth would be 106. */
const smallDigits: Partial<Record<HtmlElementName, string>> = {
  sup: "⁰¹²³⁴⁵⁶⁷⁸⁹",
  sub: "₀₁₂₃₄₅₆₇₈₉",
};

/** Takes a text apart into what stands below each other. */
export function toBlocks(nodes: readonly HtmlNode[], look = plain): readonly TextBlock[] {
  const reader = new BlockReader();
  reader.read(nodes, look);
  reader.endBlock(look);
  return reader.blocks;
}

/** All that is written in a block, with each row of a table on a line of its own. */
export function readRuns(block: TextBlock): readonly TextRun[] {
  if ("rows" in block) {
    const rows = block.rows.map((cells) => joinRuns(cells, " | "));
    return joinRuns(rows, "\n");
  }
  const { marker, runs } = block;
  return marker ? [{ ...plain, text: `${marker} ` }, ...runs] : runs;
}

/** Makes one text of several, with something between them. */
function joinRuns(texts: readonly (readonly TextRun[])[], between: string): readonly TextRun[] {
  return texts.flatMap((runs, index) =>
    index > 0 ? [{ ...plain, text: between }, ...runs] : runs,
  );
}

class BlockReader {
  readonly blocks: TextBlock[] = [];
  #runs: TextRun[] = [];
  /** Waits for the first text of its list's item. */
  #marker = "";
  /** Those of the table that is being read. */
  #rows: (readonly TextRun[])[][] = [];

  read(nodes: readonly HtmlNode[], look: Look, parent?: HtmlElement): void {
    let items = 0;
    for (const node of nodes) {
      if (typeof node === "string") {
        this.#addText(node, look, parent && smallDigits[parent.name]);
      } else if (node.name === "br") {
        this.#addRun("\n", look);
      } else if (inline.has(node.name)) {
        this.read(node.children, { ...look, ...looks[node.name] }, node);
      } else if (node.name === "tr") {
        this.endBlock(look);
        const cells = node.children.filter((cell) => typeof cell !== "string" || cell.trim());
        const row = cells.map((cell) => joinRuns(toBlocks([cell], look).map(readRuns), "\n"));
        if (row.length > 0) this.#rows.push(row);
      } else {
        this.endBlock(look);
        const { name, children } = node;
        if (name === "li") this.#marker = parent?.name === "ol" ? `${++items}.` : "•";
        const further = indented.has(name) ? { indent: look.indent + indent } : {};
        const own = { ...look, ...looks[name], ...further };
        this.read(children, own, node);
        this.endBlock(own);
        if (name === "table") this.#endTable(own);
      }
    }
  }

  endBlock(look: Look): void {
    const end = this.#runs.findLastIndex(({ text }) => text.trim() !== "");
    const runs = this.#runs.slice(0, end + 1).map((run, index) => {
      const text = index === 0 ? run.text.replace(/^\s*\n/, "") : run.text;
      return { ...run, text: index === end ? text.trimEnd() : text };
    });
    this.#runs = [];
    if (runs.length === 0) return;
    this.#endTable(look);
    this.blocks.push({ ...look, runs, marker: this.#marker });
    this.#marker = "";
  }

  #endTable({ space, indent }: Look): void {
    if (this.#rows.length === 0) return;
    this.blocks.push({ rows: this.#rows, space, indent });
    this.#rows = [];
    this.#marker = "";
  }

  #addText(text: string, look: Look, digits: string | undefined): void {
    let written = digits ? text.replace(/\d/g, (digit) => digits[Number(digit)]) : text;
    if (!look.isVerbatim) {
      written = written.replace(/[ \t\r\n\f]+/g, " ");
      const isAfterBlank = /[ \n]$/.test(this.#runs.at(-1)?.text ?? "\n");
      if (isAfterBlank) written = written.replace(/^ /, "");
    }
    this.#addRun(written, look);
  }

  #addRun(text: string, { isBold, isItalic }: LetterStyle): void {
    const last = this.#runs.at(-1);
    if (last?.isBold === isBold && last.isItalic === isItalic) {
      this.#runs[this.#runs.length - 1] = { ...last, text: last.text + text };
    } else if (text) {
      this.#runs.push({ text, isBold, isItalic });
    }
  }
}
