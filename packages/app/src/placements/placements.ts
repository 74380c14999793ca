import { logger } from "../logger.ts";
import { type Advertising, advertising } from "./advertising.ts";

let loading: Promise<unknown> = Promise.resolve();

/** The one door to advertisements. Nobody else asks whether there are any. */
export const placements = {
  /** Opens the door. Until then, and where nobody does, every request is over at once. */
  connect(network: Promise<Advertising | undefined>): void {
    loading = network.then((opened) => advertising.update(opened));
  },

  /** Completes when there may be advertisements. */
  async initialize(): Promise<void> {
    await loading;
  },

  /** Completes when the user can go on, whatever became of the advertisement. */
  async show(...request: Parameters<Advertising["show"]>): Promise<void> {
    try {
      await advertising.state?.show(...request);
    } catch (error) {
      logger.error("An advertisement failed", error);
    }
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
