/*
 * Holds no texts, so `createLocalizations` falls back to English for each message.
 */
import type { Translation } from "../app-localizations.ts";

export const pt: Translation = {};
