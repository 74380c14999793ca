/*
 * Builds the tap handlers for a document row: each first logs its event, if the list passed any,
 * and then starts its action without waiting for it.
 */
import { AnalyticLogger } from "../../analytics/analytic-logger.ts";
import type { AppEvent } from "../../analytics/app-event.ts";
import { toggleBookmark } from "../actions/document-actions.ts";
import { FileUtils } from "../actions/file-utils.ts";
import type { FileModel } from "../store/file-model.ts";
import { showActionFileBottomSheet } from "./action-file-bottom-sheet.tsx";

/** What the parts of a row do. Lists that count taps name an event for each. */
export function rowActions(events?: Record<"open" | "more" | "bookmark", AppEvent>) {
  const log = (name: keyof NonNullable<typeof events>) => {
    if (events) AnalyticLogger.logEventWithScreen(events[name]);
  };
  return {
    onTap(record: FileModel): void {
      log("open");
      // `void` drops the promise, so the handler returns before the file is open and the row can't
      // learn from it whether that worked.
      void FileUtils.openFileRoute(record);
    },
    onTapMore(record: FileModel): void {
      log("more");
      void showActionFileBottomSheet(record);
    },
    onTapBookmark(record: FileModel): void {
      log("bookmark");
      void toggleBookmark(record);
    },
  };
}
