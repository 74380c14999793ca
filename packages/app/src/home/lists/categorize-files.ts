import { openingTimes } from "@paperlon/platform";
import type { FileModel } from "../../documents/store/file-model.ts";

/** The periods that recent documents fall into, the latest first. */
export const periods = ["today", "yesterday", "last7Day", "monthAgo"] as const;

type Sections = Record<(typeof periods)[number], FileModel[]>;

/** So many of the newest documents are recent. */
const mostFiles = 20;
const day = 86_400_000;

/** Parts the newest documents by when they were last changed or opened. */
export function categorizeFiles(files: readonly FileModel[], now = Date.now()): Sections {
  const midnight = new Date(now);
  midnight.setHours(0, 0, 0, 0);
  const today = midnight.getTime();
  // Not every day has 24 hours.
  const yesterday = midnight.setDate(midnight.getDate() - 1);
  const starts = { today, yesterday, last7Day: now - 7 * day, monthAgo: now - 30 * day };

  const sections: Sections = { today: [], yesterday: [], last7Day: [], monthAgo: [] };
  const newest = files
    .map((document) => ({ document, time: timeOf(document) }))
    .sort((a, b) => b.time - a.time)
    .slice(0, mostFiles);
  for (const { document, time } of newest) {
    const period = periods.find((name) => time >= starts[name]);
    if (period) sections[period].push(document);
  }
  return sections;
}

/** When a document was last changed or opened. */
function timeOf({ file }: FileModel): number {
  return Math.max(file.modified, openingTimes.get(file.path) ?? 0);
}
