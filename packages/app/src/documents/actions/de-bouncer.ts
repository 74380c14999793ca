let lastTime = Number.NEGATIVE_INFINITY;

export const DeBouncer = {
  /** Runs the action, unless another one was run within the last second: taps come twice. */
  run(action: () => void): void {
    const now = performance.now();
    if (now - lastTime < 1000) return;
    lastTime = now;
    action();
  },
};
