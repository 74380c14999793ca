/*
 * Runs `stage.readHtml` in a browser page and compares the tree of names and children that it
 * returns with the expected one. Two traps watch for HTML that acts instead of being read: a
 * global `run` that its handlers would call, and `loaded`, which notes requests for addresses with
 * "bait" in them.
 */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { type Application, startApplication } from "../application.ts";

let application: Application;
let page: Page;
const loaded: string[] = [];

beforeAll(async () => {
  application = await startApplication();
  page = await application.open();
  page.on("request", (request) => request.url().includes("bait") && loaded.push(request.url()));
});
afterAll(() => application.close());

const make = (name: string, children: unknown[]) => ({ name, children });
const p = (...children: unknown[]) => make("p", children);
/**
 * An empty string makes a cell without children, which is also what fills the places that a merged
 * cell covers.
 */
const makeTable = (...rows: string[][]) => {
  const makeRow = (row: string[]) =>
    make(
      "tr",
      row.map((text) => make("td", text ? [text] : [])),
    );
  return make("table", [make("tbody", rows.map(makeRow))]);
};

// In the case of merged cells, `a` spans two rows, so the second row begins with an empty cell,
// and `b` spans two columns, so an empty one stands before `c`. The 900 columns of `c` add nothing
// behind it. Of 400 nested quotes, 24 remain.
test.each([
  ["plain elements stay", "<p>a <b>b</b></p>", [p("a ", { name: "b", children: ["b"] })]],
  ["a text stays as it is", "1 < 2 &amp; 3 &lt;b>", ["1 < 2 & 3 <b>"]],
  ["an address in brackets stays", "a <b@example.com> c", ["a <b@example.com> c"]],
  ["attributes go", '<p style="position:fixed" onclick="run()" id="root">a</p>', [p("a")]],
  ["links are only read", '<p><a href="javascript:run()">a</a></p>', [p("a")]],
  ["scripts and styles go", "a<script>run()</script><style>*{}</style>", ["a"]],
  [
    "what loads goes",
    '<img src="/bait" onerror="run()"><iframe src="/bait">b</iframe><p>a',
    [p("a")],
  ],
  ["forms are only read", '<form action="/bait"><button>a</button></form>', ["a"]],
  ["drawings are only read", '<svg onload="run()"><a href="/bait"><text>a</text></a></svg>', ["a"]],
  ["what hides in a style in a drawing goes", '<svg><style><img src="/bait" onerror="run()">', []],
  ["names of objects are no elements", "<constructor>a</constructor>", ["a"]],
  [
    "likenesses have one name",
    "<section><h5>a</h5></section>",
    [{ name: "div", children: [{ name: "h3", children: ["a"] }] }],
  ],
  [
    "cells stay in their columns behind merged ones",
    "<table><tr><td rowspan=2>a<td colspan=2>b<td colspan=900>c<tr><td>d<td>e<td>f<tr><td>g<td>h",
    [makeTable(["a", "b", "", "c"], ["", "d", "e", "f"], ["g", "h"])],
  ],
  [
    "what is too far in moves out",
    `${"<blockquote>".repeat(400)}a`,
    Array.from({ length: 24 }).reduce((children) => [{ name: "blockquote", children }], ["a"]),
  ],
])("%s", async (_, html, expected) => {
  const nodes = await page.evaluate(async (text) => {
    const failure = new Promise((resolve) => Object.assign(globalThis, { run: resolve }));
    const read = stage.readHtml(text);
    // Handlers such as `onerror` fire later than the reading, so the result is held back for 50
    // milliseconds to let them win the race.
    const soon = new Promise((resolve) => setTimeout(resolve, 50, read));
    return Promise.race([failure, soon]);
  }, html);
  expect(nodes).toEqual(expected);
  // The list isn't emptied between cases, so a request in one makes the following ones fail too.
  expect(loaded).toEqual([]);
});
