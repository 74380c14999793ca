let pending: ReturnType<typeof setTimeout> | undefined;

export const DeBouncer = {
  /** Runs the action after a second, unless another one is asked for until then. */
  run(action: () => void): void {
    clearTimeout(pending);
    pending = setTimeout(action, 1000);
  },
};
