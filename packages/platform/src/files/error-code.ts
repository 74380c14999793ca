import type { errorStatus } from "./messages.ts";

/** What an error of the system means for a file. */
export function errorCode(systemCode: string): keyof typeof errorStatus {
  switch (systemCode) {
    case "ENOENT":
    case "ENOTDIR":
      return "missing";
    case "EEXIST":
      return "exists";
    case "EACCES":
    // Windows says so of a file that somebody has open.
    case "EBUSY":
    case "EPERM":
    case "EROFS":
      return "denied";
    case "ENOSPC":
    case "EDQUOT":
      return "full";
    default:
      return "failed";
  }
}
