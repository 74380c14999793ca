/** The tones of a summary in the order in which they are offered, with their names on the screen. */
export const summaryTypes = {
  informative: "Informative",
  official: "Official",
  academic: "Academic",
  literary: "Literary",
  journalistic: "Journalistic",
  criticalAnalysis: "Critical Analysis",
  persuasive: "Persuasive",
} as const;

export type SummaryType = keyof typeof summaryTypes;

/** What the service calls a tone: "CRITICAL_ANALYSIS". */
export function wireName(type: SummaryType): string {
  return summaryTypes[type].replace(" ", "_").toUpperCase();
}
