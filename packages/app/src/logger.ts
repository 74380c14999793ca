import { F } from "./flavor.ts";

/** Writes to the console, and not at all in production. */
export const logger = {
  debug: (message: string) => {
    if (F.appFlavor === "dev") console.debug(message);
  },
  logInfo: (message: string) => {
    if (F.appFlavor === "dev") console.info(message);
  },
  error: (message: string, error?: unknown) => {
    if (F.appFlavor === "dev") console.error(message, error);
  },
};
