let lastTime = Number.NEGATIVE_INFINITY;

export const DeBouncer = {
  /** Runs the action, unless another one was asked for within the last second: taps come twice. */
  run(action: () => void): void {
    // A busy page hears of a tap long after it.
    const time = globalThis.event?.timeStamp ?? performance.now();
    if (time - lastTime < 1000) return;
    lastTime = time;
    action();
  },
};
