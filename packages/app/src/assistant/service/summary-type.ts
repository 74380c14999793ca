/** The tones of a summary in the order in which they are offered. */
export const summaryTypes = [
  "informative",
  "official",
  "academic",
  "literary",
  "journalistic",
  "criticalAnalysis",
  "persuasive",
] as const;

export type SummaryType = (typeof summaryTypes)[number];

/** What the service calls a tone: "CRITICAL_ANALYSIS". */
export function wireName(type: SummaryType): string {
  return type.replace(/[A-Z]/g, "_$&").toUpperCase();
}
