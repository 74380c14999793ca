// ISO 32000-2, 14.9.4: replacement text.

import type { PlacedGlyph } from "./placed-glyph.ts";

/**
 * Glyphs that stand for another text together. Those at both ends that agree with it keep their own; one stands for all
 * that is left.
 */
export function replaceText(glyphs: readonly PlacedGlyph[], text: string): PlacedGlyph[] {
  let [start, end] = [0, glyphs.length];
  let rest = text;
  for (; start < end && isPart(glyphs[start]) && rest.startsWith(glyphs[start].text); start++) {
    rest = rest.slice(glyphs[start].text.length);
  }
  for (; end > start && isPart(glyphs[end - 1]) && rest.endsWith(glyphs[end - 1].text); end--) {
    rest = rest.slice(0, rest.length - glyphs[end - 1].text.length);
  }
  if (start === end && rest !== "") {
    if (start > 0) rest = glyphs[--start].text + rest;
    else rest += glyphs[end++].text;
  }
  const left = start < end ? [joinGlyphs(glyphs.slice(start, end), rest)] : [];
  const replaced = [...glyphs.slice(0, start), ...left, ...glyphs.slice(end)];
  for (const glyph of replaced) glyph.isAsRead = true;
  return replaced;
}

const isPart = ({ text }: PlacedGlyph) => text !== "";

/** One glyph in the place of several, as far as they stand in one line. */
function joinGlyphs(glyphs: readonly PlacedGlyph[], text: string): PlacedGlyph {
  const [first] = glyphs;
  const { direction, size } = first.run;
  const inLine = glyphs.filter(
    ({ x, y }) => Math.abs((y - first.y) * direction.x - (x - first.x) * direction.y) < size,
  );
  const widthOf = ({ run, width }: PlacedGlyph) => width * run.unit;
  const widest = inLine.reduce((all, next) => (widthOf(next) > widthOf(all) ? next : all), first);
  const { a, b } = widest.run.matrix;
  const unit = widest.run.unit || 1;
  let [begin, end] = [0, widest.width];
  for (const glyph of inLine) {
    const [x, y] = [glyph.x - widest.x, glyph.y - widest.y];
    const at = (x * direction.x + y * direction.y) / unit;
    begin = Math.min(begin, at);
    end = Math.max(end, at + widthOf(glyph) / unit);
  }
  const place = { x: widest.x + a * begin, y: widest.y + b * begin, width: end - begin };
  return { text, run: widest.run, ...place };
}
