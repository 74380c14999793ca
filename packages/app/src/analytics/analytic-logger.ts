import { analytics } from "@paperlon/platform";
import { logger } from "../logger.ts";
import type { AppEvent } from "./app-event.ts";

/** What services for analytics take. Longer names are sent all the same. */
const longestName = 40;

export const AnalyticLogger = {
  logEventWithScreen({ screenName, name }: AppEvent): void {
    AnalyticLogger.logEvent(`${screenName}_${name}`);
  },

  /** An event that belongs to no screen. */
  logEvent(name: string): void {
    const fullName = `Vnull_${name}`;
    if (fullName.length > longestName) logger.debug(`> max: ${fullName}`);
    analytics.logEvent(fullName);
  },

  logScreen(name: string): void {
    analytics.logScreenView(name);
  },
};
