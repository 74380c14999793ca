/** In points. A phone shows a page of this width as large as it is on paper. */
const leastWidth = 300;
/** An empty sheet has none of its own. */
const leastHeight = 20;

const mark = "/MediaBox[0 0 ";

/** Leaves room beside sheets with few columns, which would fill the screen with their first words. */
export function widenSheets(pdf: Buffer): void {
  for (let at = pdf.indexOf(mark); at >= 0; at = pdf.indexOf(mark, at + 1)) {
    const width = at + mark.length;
    const height = pdf.indexOf(" ", width) + 1;
    const end = pdf.indexOf("]", height);
    raise(pdf.subarray(width, height - 1), leastWidth);
    if (readNumber(pdf.subarray(height, end)) < 1) raise(pdf.subarray(height, end), leastHeight);
  }
}

/** LibreOffice writes a number with all its digits, so that another one fits into its place. */
function raise(text: Buffer, least: number): void {
  const number = `${least}.`.padEnd(text.length, "0");
  if (readNumber(text) < least && number.length === text.length) text.write(number, "latin1");
}

function readNumber(text: Buffer): number {
  return Number(text.toString("latin1"));
}
