/*
 * Turns an error into the sentence that the user reads. The codes of an AssistantError have texts
 * of their own, and other errors are explained as outages or general failures.
 */
import { AssistantError } from "@paperlon/platform";
import { isolate } from "../../documents/store/file-name.ts";
import { explainError, explainOutage } from "../../l10n/failures.ts";
import { L10n } from "../../l10n/l10n.ts";
import { AIService } from "../service/ai-service.ts";

const messages = {
  notConnected: "assistantOff",
  noText: "pagesWithoutText",
  unavailable: "assistantSilent",
  refused: "assistantRefuses",
  unusable: "assistantFails",
} as const;

/** Says why the assistant gives no result. */
export function explainAssistant(error: unknown): string {
  if (!(error instanceof AssistantError)) return explainOutage(error) ?? explainError(error).text;
  // "moved" is missing from the table because its text needs the address, which AIService has
  // renewed before it rethrows.
  if (error.code === "moved") return L10n.tr.textGoesTo(isolate(AIService.address));
  return L10n.tr[messages[error.code]];
}
