/*
 * Checks how `layOutLines` divides runs into lines and parts: first by width with real font
 * measures, then by reading direction with a simple font and no width given.
 */
import { type PdfFont, PdfStandardFont } from "@paperlon/engine";
import { expect, test } from "vitest";
import type { LetterStyle } from "../../src/assistant/result/text-blocks.ts";
import { layOutLines } from "../../src/assistant/result/text-lines.ts";

const regular = new PdfStandardFont("helvetica", 10);
const bold = new PdfStandardFont("helvetica", 10, { style: "bold" });
const findFont = ({ isBold }: LetterStyle) => (isBold ? bold : regular);
const run = (text: string, isBold = false) => ({ text, isBold, isItalic: false });

test("words that look different share lines, each where the one before it ends", () => {
  const runs = [run("Rent is "), run("due on the first", true), run(" of a month.\nFine")];
  const lines = layOutLines(runs, findFont, 80);
  expect(lines.map(({ parts }) => parts.map(({ text, font }) => [text, font === bold]))).toEqual([
    [
      ["Rent is", false],
      ["due on", true],
    ],
    [
      ["the first", true],
      [" of a", false],
    ],
    [["month.", false]],
    [["Fine", false]],
  ]);
  const [first, second] = lines[0].parts;
  // The bold part starts behind the space. Measuring up to the "d" and taking the "d" off again
  // includes that space, whatever the font makes of one at the end.
  expect(second.start).toBeCloseTo(
    regular.measureString("Rent is d").width - regular.measureString("d").width,
  );
  expect([first.start, lines[0].width]).toEqual([0, second.start + second.width]);
});

test("a line whose words run both ways is written in one part, in the order that it is read", () => {
  // Each UTF-16 unit counts as 1 wide, so no real font needs to know Hebrew.
  const font = { measureString: (text: string) => ({ width: text.length }) } as PdfFont;
  const line = (...runs: ReturnType<typeof run>[]) =>
    layOutLines(runs, () => font)[0].parts.map(({ text }) => text);
  expect(line(run("שלום "), run("עולם", true))).toEqual(["שלום", "עולם"]);
  // Digits run to the right within text that runs to the left. Parts placed one after another
  // would come out in the wrong order, so the line becomes one part, and the bold of "850" is
  // given up.
  expect(line(run("שלום "), run("850", true), run(" שקל"))).toEqual(["שלום 850 שקל"]);
  expect(line(run("The word "), run("שלום", true))).toEqual(["The word שלום"]);
});
