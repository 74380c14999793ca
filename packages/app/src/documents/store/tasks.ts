/*
 * Gathers the work on documents that a worker is asked for by name, such as "findLocks" in
 * PdfLocks.
 */
import type { FileInfo, TaskContext } from "@paperlon/platform";
import { type LockAnswer, LockFinder } from "./lock-finder.ts";
import { findCondition } from "./pdf-condition.ts";
import { removeProtection } from "./remove-protection.ts";

/**
 * Made at the first lock task and then kept, so that forgetOthers() reaches the same finder that
 * find() ran on.
 */
let finder: LockFinder | undefined;

function getFinder(): LockFinder {
  finder ??= new LockFinder();
  return finder;
}

/** What is found out about documents apart from the page. */
export const documentTasks = {
  findCondition,
  removeProtection,
  findLocks: (files: readonly FileInfo[], { report }: TaskContext<readonly LockAnswer[]>) =>
    getFinder().find(files, report),
  forgetOtherLocks: () => getFinder().forgetOthers(),
};
