/** In points. A phone shows a page of this width as large as it is on paper. */
const leastWidth = 300;
/** An empty sheet has none of its own. */
const leastHeight = 20;

const mark = "/MediaBox[0 0 ";

/** Leaves room beside sheets with few columns, which would fill the screen with their first words. */
export function widenSheets(pdf: Buffer): void {
  for (let at = pdf.indexOf(mark); at >= 0; at = pdf.indexOf(mark, at + 1)) {
    const start = at + mark.length;
    const length = pdf.indexOf("]", start) - start;
    const [width, height] = pdf
      .toString("latin1", start, start + length)
      .split(" ")
      .map(Number);
    const box = `${Math.max(width, leastWidth)} ${height < 1 ? leastHeight : height}`;
    // LibreOffice writes all digits, so there is room enough: nothing behind it may move.
    if (box.length <= length) pdf.write(box.padEnd(length), start, "latin1");
  }
}
