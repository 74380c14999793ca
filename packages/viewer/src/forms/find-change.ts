/** Between which places of a text the change lies that has made it out of another one. */
export function findChange(
  before: string | readonly string[],
  after: string | readonly string[],
): [start: number, end: number] {
  const shorter = Math.min(before.length, after.length);
  let start = 0;
  while (start < shorter && before[start] === after[start]) start++;
  let rest = 0;
  while (rest < shorter - start && before.at(-1 - rest) === after.at(-1 - rest)) rest++;
  return [start, after.length - rest];
}
