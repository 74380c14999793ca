import type { HtmlElement, HtmlElementName, HtmlNode } from "../service/read-html.ts";

/** A paragraph, a heading or the like, as it is written on paper. */
export interface TextBlock extends Look {
  /** Its own line breaks stay. */
  readonly text: string;
  /** Stands before its first line. */
  readonly marker: string;
}

/** Lengths are points. */
interface Look {
  readonly size: number;
  readonly isBold: boolean;
  /** What is free above. */
  readonly space: number;
  readonly indent: number;
  /** Whether its blanks stay as they are. */
  readonly isVerbatim: boolean;
}

const plain: Look = { size: 11, isBold: false, space: 7, indent: 0, isVerbatim: false };

const looks: Partial<Record<HtmlElementName, Partial<Look>>> = {
  h1: { size: 20, isBold: true, space: 18 },
  h2: { size: 15, isBold: true, space: 14 },
  h3: { size: 12, isBold: true, space: 13 },
  li: { space: 4 },
  tr: { space: 2 },
  pre: { isVerbatim: true },
};

/** What stands further in than the text around it, and how far. */
const indented = new Set<HtmlElementName>(["ul", "ol", "blockquote"]);
const indent = 18;

/** What is part of a line. */
const inline = new Set<HtmlElementName>(["b", "i", "u", "s", "sub", "sup", "td", "th"]);
const bold = new Set<HtmlElementName>(["b", "th"]);

/** Small digits have letters of their own, without which ten to the sixth would be 106. */
const smallDigits: Partial<Record<HtmlElementName, string>> = {
  sup: "⁰¹²³⁴⁵⁶⁷⁸⁹",
  sub: "₀₁₂₃₄₅₆₇₈₉",
};

/** Takes a text apart into what stands below each other. */
export function toBlocks(nodes: readonly HtmlNode[]): readonly TextBlock[] {
  const reader = new BlockReader();
  reader.read(nodes, plain);
  reader.endBlock(plain);
  return reader.blocks;
}

class BlockReader {
  readonly blocks: TextBlock[] = [];
  #text = "";
  /** Waits for the first text of its list's item. */
  #marker = "";
  /** Whether all of the text is. Single words are not. */
  #isBold = true;

  read(nodes: readonly HtmlNode[], look: Look, parent?: HtmlElement): void {
    let items = 0;
    let cells = 0;
    for (const node of nodes) {
      if (typeof node === "string") {
        this.#addText(node, look, parent && smallDigits[parent.name]);
      } else if (node.name === "br") {
        this.#text += "\n";
      } else if (inline.has(node.name)) {
        const isCell = node.name === "td" || node.name === "th";
        if (isCell && cells++ > 0) this.#text += " | ";
        this.read(node.children, bold.has(node.name) ? { ...look, isBold: true } : look, node);
      } else {
        this.endBlock(look);
        const { name, children } = node;
        if (name === "li") this.#marker = parent?.name === "ol" ? `${++items}.` : "•";
        const further = indented.has(name) ? { indent: look.indent + indent } : {};
        const own = { ...look, ...looks[name], ...further };
        this.read(children, own, node);
        this.endBlock(own);
      }
    }
  }

  endBlock(look: Look): void {
    const text = look.isVerbatim
      ? this.#text.replace(/^\s*\n|\s+$/g, "")
      : this.#text
          .replace(/ +/g, " ")
          .replace(/ ?\n ?/g, "\n")
          .trim();
    const isBold = this.#isBold;
    this.#text = "";
    this.#isBold = true;
    if (text === "") return;
    this.blocks.push({ ...look, isBold, text, marker: this.#marker });
    this.#marker = "";
  }

  #addText(text: string, { isVerbatim, isBold }: Look, digits: string | undefined): void {
    if (text.trim() !== "") this.#isBold &&= isBold;
    const written = isVerbatim ? text : text.replace(/[ \t\r\n\f]+/g, " ");
    this.#text += digits ? written.replace(/\d/g, (digit) => digits[Number(digit)]) : written;
  }
}
