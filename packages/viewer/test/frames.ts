import { vi } from "vitest";

/** Gives Node the browser's frames, on timers that a test may fake, for people who like movement. */
export function stubFrames(): void {
  vi.stubGlobal("requestAnimationFrame", (run: (time: number) => void) =>
    setTimeout(() => run(performance.now()), 16),
  );
  vi.stubGlobal("matchMedia", () => ({ matches: false }));
  vi.stubGlobal("cancelAnimationFrame", (frame: ReturnType<typeof setTimeout>) =>
    clearTimeout(frame),
  );
}
