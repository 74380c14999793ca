import type { FileModel } from "../documents/store/file-model.ts";
import type { Tool } from "../documents/tool.ts";
import { showErrorDialog } from "../elements/error-dialog.tsx";
import { L10n } from "../l10n/l10n.ts";
import { logger } from "../logger.ts";
import { appRouter } from "../navigation/app-router.ts";
import { SharedPreferencesManager } from "../preferences/shared-preferences-manager.ts";
import { SummaryPicture, TranslatePicture } from "./pictures.tsx";
import { explainAssistant } from "./request/explain-assistant.ts";
import { AIService } from "./service/ai-service.ts";

/** What the assistant does with pages of a PDF. */
export const assistantTools: readonly Tool[] = [
  {
    label: (tr) => tr.aITranslate,
    picture: TranslatePicture,
    startsAtOnce: true,
    open: (pdfModel) => begin(true, pdfModel),
  },
  {
    label: (tr) => tr.aISummary,
    picture: SummaryPicture,
    startsAtOnce: true,
    open: (pdfModel) => begin(false, pdfModel),
  },
];

/** Goes on to the pages of a PDF, or else to picking one. Who has no service is told how to connect one. */
async function begin(isAITranslate: boolean, pdfModel: FileModel | undefined): Promise<void> {
  const asking = appRouter.top;
  const guide = isAITranslate ? "showAITranslateGuide" : "showAISummaryGuide";
  const obstacle = await findObstacle();
  if (appRouter.top !== asking) return;
  if (obstacle) {
    void showErrorDialog(L10n.tr.aIAssistant, obstacle);
  } else if (pdfModel) {
    void appRouter.push("SelectPageRoute", { pdfModel, isAITranslate });
  } else if (SharedPreferencesManager.takeGuide(guide)) {
    void appRouter.push("AIGuideRoute", { isTranslate: isAITranslate });
  } else {
    void appRouter.push("AIFilePickerRoute", { isAITranslate });
  }
}

/** Says why the assistant can't be used, if so. */
async function findObstacle(): Promise<string | undefined> {
  try {
    return (await AIService.init()) ? undefined : L10n.tr.assistantOff;
  } catch (error) {
    logger.error("The assistant is not ready", error);
    return explainAssistant(error);
  }
}
