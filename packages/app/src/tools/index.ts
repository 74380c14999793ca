import type { Tool } from "../documents/tool.ts";
import { MergePdfScreen } from "./merge-pdf/merge-pdf-screen.tsx";
import { mergePdfTool } from "./merge-pdf/merge-pdf-tool.tsx";
import { FileSuccessScreen } from "./result/file-success-screen.tsx";

/** In the order in which they are offered. */
export const tools: readonly Tool[] = [mergePdfTool];

export const toolScreens = {
  MergePdfRoute: MergePdfScreen,
  FileSuccessRoute: FileSuccessScreen,
};
