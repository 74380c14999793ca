import type { AdInformation } from "./my-ads.ts";

/** How many of a place's advertisements were seen. */
export class ShowRateInfo {
  request = 0;
  impression = 0;

  get showRate(): number {
    return this.impression / this.request;
  }
}

/** Counts an event for its place, if it has a name. */
export function updateShowRate(
  showRates: Map<string, ShowRateInfo>,
  { status, adKey }: AdInformation,
): void {
  if (!adKey || (status !== "loaded" && status !== "impression")) return;
  const info = showRates.get(adKey) ?? new ShowRateInfo();
  showRates.set(adKey, info);
  info[status === "loaded" ? "request" : "impression"]++;
}
