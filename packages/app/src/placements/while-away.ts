import { DefaultAppChecker } from "@paperlon/platform";
import { advertising } from "./advertising.ts";

let count = 0;

/**
 * Does what takes the user to a screen of the system, such as that for sharing. No notification
 * disturbs them there, and no advertisement greets them on return.
 */
export async function whileAway<Result>(work: () => Promise<Result>): Promise<Result> {
  advertising.state?.skipNextGreeting();
  if (count++ === 0) DefaultAppChecker.blockNotify();
  try {
    return await work();
  } finally {
    if (--count === 0) DefaultAppChecker.unBlockNotify();
  }
}

/** Whether somebody is there. Not every browser says when a chooser was closed. */
export function isAway(): boolean {
  return count > 0;
}
