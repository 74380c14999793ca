import { useEffect } from "react";
import { AnalyticLogger } from "./analytic-logger.ts";

/** Reports the view of a screen or sheet once, when it appears. */
export function useScreenView(name: string): void {
  useEffect(() => AnalyticLogger.logScreen(name), [name]);
}
