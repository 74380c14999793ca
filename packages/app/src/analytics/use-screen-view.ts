import { useEffect, useRef } from "react";
import { AnalyticLogger } from "./analytic-logger.ts";

/** Reports the view of a screen or sheet once, when it appears. */
export function useScreenView(name: string): void {
  const isReported = useRef(false);
  useEffect(() => {
    // What is kept out of sight appears again and again.
    if (!isReported.current) AnalyticLogger.logScreen(name);
    isReported.current = true;
  }, [name]);
}
