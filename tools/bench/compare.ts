/** One task done by us and by an independent program. */
export interface Benchmark {
  name: string;
  /** Makes what the task needs, outside the measured time. */
  prepare(): Contest;
}

export interface Contest {
  ours: () => unknown;
  /** The independent program's name. */
  rival: string;
  theirs: () => unknown;
  /** How large a result is, where that counts too. */
  sizeOf?: (result: unknown) => number;
}

export interface Comparison {
  ours: Timing;
  theirs: Timing;
  /** Our result's size over theirs. */
  size?: number;
}

/** Milliseconds for one run: the median, and the quartiles around it. */
export interface Timing {
  median: number;
  low: number;
  high: number;
}

const minRounds = 7;
const minMilliseconds = 1500;
/** Shorter runs are measured several at a time, or the clock's own steps would show. */
const minSample = 2;

/** Measures both by turns, so that whatever else the machine does meets both alike. */
export function compare({ ours, theirs, sizeOf }: Contest): Comparison {
  const sides = [ours, theirs].map((run) => ({
    run,
    repeats: warmUp(run),
    samples: [] as number[],
  }));
  const begin = performance.now();
  for (let round = 0; round < minRounds || performance.now() - begin < minMilliseconds; round++) {
    for (const { run, repeats, samples } of sides) samples.push(time(run, repeats));
    sides.reverse();
  }
  if (sides[0].run !== ours) sides.reverse();
  const [our, their] = sides.map(({ samples }) => summarise(samples));
  return { ours: our, theirs: their, size: sizeOf && sizeOf(ours()) / sizeOf(theirs()) };
}

/** Runs until the compiler has seen enough, and returns how many runs make a sample. */
function warmUp(run: () => unknown): number {
  let repeats = 1;
  const begin = performance.now();
  do {
    while (time(run, repeats) * repeats < minSample) repeats *= 2;
  } while (performance.now() - begin < 200);
  return repeats;
}

function time(run: () => unknown, repeats: number): number {
  const begin = performance.now();
  for (let repeat = 0; repeat < repeats; repeat++) run();
  return (performance.now() - begin) / repeats;
}

function summarise(samples: number[]): Timing {
  const sorted = samples.toSorted((a, b) => a - b);
  const at = (part: number) => sorted[Math.round((sorted.length - 1) * part)];
  return { median: at(0.5), low: at(0.25), high: at(0.75) };
}
