import { closeSync, openSync, rmSync, statSync } from "node:fs";

/** No step takes longer, in milliseconds: whoever made a lock that is older was killed. */
const longestStep = 1000;

/**
 * Takes a step that no other process takes at the same time, and gives what it returns. False when
 * another is at it now. The lock is a file, which is there only meanwhile.
 */
export function runAlone(lock: string, step: () => boolean): boolean {
  try {
    closeSync(openSync(lock, "wx"));
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== "EEXIST") throw error;
    const made = statSync(lock, { throwIfNoEntry: false })?.mtimeMs;
    const isAbandoned = made !== undefined && Math.abs(Date.now() - made) > longestStep;
    if (isAbandoned) rmSync(lock, { force: true });
    return false;
  }
  try {
    return step();
  } finally {
    rmSync(lock, { force: true });
  }
}
