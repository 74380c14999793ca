import { analytics } from "@paperlon/platform";
import type { AppEvent } from "./app-event.ts";

export const AnalyticLogger = {
  logEventWithScreen({ screenName, name }: AppEvent): void {
    analytics.logEvent(`Vnull_${screenName}_${name}`);
  },

  logScreen(name: string): void {
    analytics.logScreenView(name);
  },
};
