interface EyeDropper {
  open(): Promise<{ sRGBHex: string }>;
}

/** The browser's own, where it has one. */
const { EyeDropper } = globalThis as { EyeDropper?: new () => EyeDropper };

/**
 * Lets the user pick a colour from anywhere on the screen. Completes with its red, green and blue in
 * one number, or with nothing when the user gives up. Most browsers have no such thing.
 */
export const pickScreenColor =
  EyeDropper &&
  (async (): Promise<number | undefined> => {
    try {
      const { sRGBHex } = await new EyeDropper().open();
      return Number.parseInt(sRGBHex.slice(1), 16);
    } catch {
      return undefined;
    }
  });
