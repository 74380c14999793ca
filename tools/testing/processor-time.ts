/** How long the processor works on something, in milliseconds. On a busy machine it takes longer by the clock. */
export function measureProcessor(work: () => void): number {
  const begin = process.cpuUsage();
  work();
  const { user, system } = process.cpuUsage(begin);
  return (user + system) / 1000;
}
