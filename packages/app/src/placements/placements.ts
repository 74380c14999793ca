import { logger } from "../logger.ts";
import { type Advertising, advertising } from "./advertising.ts";

/** How long the start waits for advertisements of which the user sees nothing yet, in milliseconds. */
const patience = 3_000;

/** Asks the user what has to be asked first, and opens the door. */
export type Opening = () => Promise<Advertising>;

let prepared: Promise<Opening | undefined> | undefined;

/** The one door to advertisements. Nobody else asks whether there are any. */
export const placements = {
  /** Says how the door opens. Until then, and where nobody does, every request is over at once. */
  connect(opening: Promise<Opening | undefined>): void {
    prepared = tolerate(() => opening);
  },

  /** Completes when there may be advertisements. Those that are late stay away in this run. */
  async initialize(): Promise<void> {
    if (!prepared) return;
    const late = new Promise<undefined>((resolve) => setTimeout(resolve, patience));
    const open = await Promise.race([prepared, late]);
    advertising.update(await tolerate(() => open?.()));
  },

  /** Completes when the user can go on, whatever became of the advertisement. */
  async show(...request: Parameters<Advertising["show"]>): Promise<void> {
    await tolerate(() => advertising.state?.show(...request));
  },

  /** Has an advertisement ready for the screens that come next. */
  prepare(...request: Parameters<Advertising["prepare"]>): void {
    advertising.state?.prepare(...request);
  },

  /** Has another one greet whoever returns by a notification. */
  greetAfterNotification(): void {
    advertising.state?.greetAfterNotification();
  },
};

async function tolerate<Result>(
  step: () => Promise<Result> | undefined,
): Promise<Result | undefined> {
  try {
    return await step();
  } catch (error) {
    logger.error("An advertisement failed", error);
    return undefined;
  }
}
