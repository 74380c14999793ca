/** Tells the time and waits, in milliseconds. */
export interface Clock {
  now(): number;
  /** Calls back after that time, unless the returned function was called before. */
  after(time: number, call: () => void): () => void;
}

export const systemClock: Clock = {
  now: () => performance.now(),
  after(time, call) {
    const timer = setTimeout(call, time);
    return () => clearTimeout(timer);
  },
};

/** Gives what the work gives, or fails once the time is up. What still comes then goes to `onLate`. */
export function within<Result>(
  clock: Clock,
  time: number,
  work: Promise<Result>,
  onLate?: (result: Result) => void,
): Promise<Result> {
  return new Promise((resolve, reject) => {
    let isOver = false;
    const cancel = clock.after(time, () => {
      isOver = true;
      reject(new Error("No answer in time"));
    });
    work.then((result) => (isOver ? onLate?.(result) : resolve(result)), reject).finally(cancel);
  });
}
