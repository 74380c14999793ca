/** Reads the number of a page, in the digits of any writing. Gives nothing where there is no such page. */
export function readPageNumber(text: string, pageCount: number): number | undefined {
  const digits = text.trim().replace(/\p{Nd}/gu, (digit) => `${findValue(digit)}`);
  const pageNumber = /^\d+$/.test(digits) ? Number(digits) : 0;
  return pageNumber >= 1 && pageNumber <= pageCount ? pageNumber : undefined;
}

/** Every writing has its ten digits in a row. */
function findValue(digit: string): number {
  const code = digit.codePointAt(0)!;
  let value = 0;
  while (/\p{Nd}/u.test(String.fromCodePoint(code - value - 1))) value++;
  return value;
}
