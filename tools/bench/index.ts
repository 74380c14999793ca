// npm run bench [-- filter]: our figures beside an independent program's, measured in one run.
import { compare, type Timing } from "./compare.ts";
import { compression } from "./compression.ts";
import { encryption } from "./encryption.ts";
import { merging } from "./merging.ts";
import { opening } from "./opening.ts";
import { text } from "./text.ts";

/**
 * The words are joined again, so a name with spaces needs no quotes. Without arguments the filter
 * is empty, which every name includes.
 */
const filter = process.argv.slice(2).join(" ");
const chosen = [...compression, ...encryption, ...opening, ...merging, ...text].filter(({ name }) =>
  name.includes(filter),
);

for (const { name, prepare } of chosen) {
  // Prepared one at a time, just before its turn, so the inputs of later contests don't take up
  // memory yet.
  const contest = prepare();
  const { ours, theirs, size } = compare(contest);
  // Below 1 we are faster: 3 ms against 4 ms prints 0.75x.
  const ratio = (ours.median / theirs.median).toFixed(2);
  const sizes = size ? `, size ${size.toFixed(3)}x` : "";
  console.log(`${name}\n  ours ${show(ours)}, ${contest.rival} ${show(theirs)}: ${ratio}x${sizes}`);
}
if (chosen.length === 0) {
  console.error(`No benchmark has "${filter}" in its name.`);
  process.exitCode = 1;
}

function show({ median, low, high }: Timing): string {
  return `${median.toFixed(2)} ms (${low.toFixed(2)} to ${high.toFixed(2)})`;
}
