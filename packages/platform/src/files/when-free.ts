import { setTimeout } from "node:timers/promises";

/** In milliseconds, for the last pause. All of them together take about a second. */
const longestPause = 500;

/**
 * Takes a step that Windows refuses as long as anybody has the file open: virus scanners and the like
 * have each new one open for a moment.
 */
export async function whenFree<T>(step: () => T): Promise<Awaited<T>> {
  for (let pause = 10; ; pause *= 2) {
    try {
      return await step();
    } catch (error) {
      const { code = "" } = error as NodeJS.ErrnoException;
      const mayPass = process.platform === "win32" && /^E(ACCES|BUSY|PERM)$/.test(code);
      if (!mayPass || pause > longestPause) throw error;
    }
    await setTimeout(pause);
  }
}
