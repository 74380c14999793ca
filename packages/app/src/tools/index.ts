import type { Tool } from "../documents/tool.ts";
import { ImageToPdfScreen } from "./image-to-pdf/image-to-pdf-screen.tsx";
import { imageToPdfTool } from "./image-to-pdf/image-to-pdf-tool.tsx";
import { MergePdfScreen } from "./merge-pdf/merge-pdf-screen.tsx";
import { mergePdfTool } from "./merge-pdf/merge-pdf-tool.tsx";
import { PdfToImagePreviewScreen, PdfToImageScreen } from "./pdf-to-image/pdf-to-image-screen.tsx";
import { pdfToImageTool, pdfToLongImageTool } from "./pdf-to-image/pdf-to-image-tools.tsx";
import { LockPdfScreen, UnlockPdfScreen } from "./protect-pdf/protect-pdf-screens.tsx";
import { lockPdfTool, unlockPdfTool } from "./protect-pdf/protect-pdf-tools.tsx";
import { scanPdfTool } from "./scan-pdf/scan-pdf-tool.tsx";
import { PdfFilePickerScreen, SplitPdfScreen } from "./split-pdf/split-pdf-screen.tsx";
import { splitPdfTool } from "./split-pdf/split-pdf-tool.tsx";

/** In the order in which they are offered. */
export const tools: readonly Tool[] = [
  scanPdfTool,
  pdfToImageTool,
  pdfToLongImageTool,
  mergePdfTool,
  splitPdfTool,
  unlockPdfTool,
  lockPdfTool,
  imageToPdfTool,
];

export const toolScreens = {
  PdfToImageRoute: PdfToImageScreen,
  PdfToImagePreviewRoute: PdfToImagePreviewScreen,
  MergePdfRoute: MergePdfScreen,
  LockPdfRoute: LockPdfScreen,
  UnlockPdfRoute: UnlockPdfScreen,
  PdfFilePickerRoute: PdfFilePickerScreen,
  SplitPdfRoute: SplitPdfScreen,
  ImageToPdfRoute: ImageToPdfScreen,
};
