import { expect, test } from "vitest";
import { toBlocks } from "../../src/assistant/result/text-blocks.ts";
import type { HtmlElementName, HtmlNode } from "../../src/assistant/service/read-html.ts";

const make = (name: HtmlElementName, ...children: HtmlNode[]): HtmlNode => ({ name, children });

test("each part of a text is written once, with the sign of its list and apart from others", () => {
  const list = make("ul", make("li", make("p", "A"), make("p", "B")), make("li", "C"));
  const row = make("tr", make("th", "x"), "\n", make("td", make("b", "y")));
  const nodes = [
    " Loose\n text ",
    make("h1", "Head"),
    make("p", "10", make("sup", "6"), " ", make("i", "one"), make("br"), " two"),
    make("ol", make("li", "First", list), "\n", make("li", "Second")),
    make("table", make("tbody", row)),
    make("pre", "\n  if\n    then\n"),
    make("div", make("p", " ")),
  ];
  expect(toBlocks(nodes).map(({ indent, marker, text }) => [indent, marker, text])).toEqual([
    [0, "", "Loose text"],
    [0, "", "Head"],
    [0, "", "10⁶ one\ntwo"],
    [18, "1.", "First"],
    [36, "•", "A"],
    [36, "", "B"],
    [36, "•", "C"],
    [18, "2.", "Second"],
    [0, "", "x | y"],
    [0, "", "  if\n    then"],
  ]);
});

test("headings of tables and paragraphs that are all bold stand out, and empty cells keep their place", () => {
  const head = make("tr", make("th"), "\n", make("th", "x"), make("th", "y"));
  const row = make("tr", make("th", "z"), make("td"), make("td", "1"));
  const nodes = [
    make("p", " ", make("b", "All")),
    make("p", make("b", "Some"), " words"),
    make("table", head, row),
    make("h1", "Head"),
  ];
  expect(toBlocks(nodes).map(({ isBold, text }) => [isBold, text])).toEqual([
    [true, "All"],
    [false, "Some words"],
    [true, "| x | y"],
    [false, "z | | 1"],
    [true, "Head"],
  ]);
});
