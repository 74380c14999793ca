import type { Tool } from "../documents/tool.ts";
import { MergePdfScreen } from "./merge-pdf/merge-pdf-screen.tsx";
import { mergePdfTool } from "./merge-pdf/merge-pdf-tool.tsx";
import { LockPdfScreen, UnlockPdfScreen } from "./protect-pdf/protect-pdf-screens.tsx";
import { lockPdfTool, unlockPdfTool } from "./protect-pdf/protect-pdf-tools.tsx";
import { FileSuccessScreen } from "./result/file-success-screen.tsx";

/** In the order in which they are offered. */
export const tools: readonly Tool[] = [mergePdfTool, unlockPdfTool, lockPdfTool];

export const toolScreens = {
  MergePdfRoute: MergePdfScreen,
  LockPdfRoute: LockPdfScreen,
  UnlockPdfRoute: UnlockPdfScreen,
  FileSuccessRoute: FileSuccessScreen,
};
