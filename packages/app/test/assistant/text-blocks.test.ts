/*
 * Feeds `toBlocks` one tree with loose text, nested lists, a table and preformatted text, and
 * boils each block down to plain values. A text becomes its indent, marker and marked-up letters,
 * a table its rows, so that one comparison covers order, signs and spacing.
 */
import { expect, test } from "vitest";
import { type TextRun, toBlocks } from "../../src/assistant/result/text-blocks.ts";
import type { HtmlElementName, HtmlNode } from "../../src/assistant/service/read-html.ts";

const make = (name: HtmlElementName, ...children: HtmlNode[]): HtmlNode => ({ name, children });

/** Writes bold letters between stars, and italic ones between lines. */
const write = (runs: readonly TextRun[]) =>
  runs
    .map(({ text, isBold, isItalic }) =>
      (isItalic ? `_${text}_` : text).replace(/.+/s, isBold ? "*$&*" : "$&"),
    )
    .join("");

test("each part of a text is written once, with the sign of its list and apart from others", () => {
  // The first item has two paragraphs: only "A" gets the bullet, while "B" keeps the indent
  // without one.
  const list = make("ul", make("li", make("p", "A"), make("p", "B")), make("li", "C"));
  const head = make("tr", make("th"), "\n", make("th", "x"), make("th", "y"));
  const cell = make("td", make("p", "1"), make("ul", make("li", make("b", "2"))));
  const row = make("tr", make("th", "z"), make("td"), cell);
  // Gives two bold runs, the second also italic, hence "*and *" directly followed by "*_both_*".
  const both = make("b", "and ", make("i", "both"));
  const nodes = [
    " Loose\n text ",
    make("h1", "Head"),
    make("p", "10", make("sup", "6"), " ", make("i", "one"), make("br"), " two ", both, " more"),
    make("ol", make("li", "First", list), "\n", make("li", "Second")),
    make("table", make("caption", "Above"), make("thead", head), "\n", make("tbody", row)),
    make("pre", "\n  if\n    then\n"),
    make("div", make("p", " ")),
  ];
  const read = toBlocks(nodes).map((block) =>
    "rows" in block
      ? block.rows.map((row) => row.map(write))
      : [block.indent, block.marker, write(block.runs)],
  );
  // Each level of a list adds 18 to the indent. White space between items or rows and the blank
  // paragraph at the end leave no block.
  expect(read).toEqual([
    [0, "", "Loose text"],
    [0, "", "*Head*"],
    [0, "", "10⁶ _one_\ntwo *and **_both_* more"],
    [18, "1.", "First"],
    [36, "•", "A"],
    [36, "", "B"],
    [36, "•", "C"],
    [18, "2.", "Second"],
    [0, "", "Above"],
    [
      ["", "*x*", "*y*"],
      ["*z*", "", "1\n• *2*"],
    ],
    [0, "", "  if\n    then"],
  ]);
});
