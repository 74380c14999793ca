/** Where in a text the change ends that has made it out of another one. */
export function findChange<Text extends string | readonly string[]>(
  before: Text,
  after: Text,
): number {
  const shorter = Math.min(before.length, after.length);
  let start = 0;
  while (start < shorter && before[start] === after[start]) start++;
  let rest = 0;
  while (rest < shorter - start && before.at(-1 - rest) === after.at(-1 - rest)) rest++;
  return after.length - rest;
}
