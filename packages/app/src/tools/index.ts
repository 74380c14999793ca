import type { Tool } from "../documents/tool.ts";
import { imageToPdfTool } from "./image-to-pdf/image-to-pdf-tool.tsx";
import { mergePdfTool } from "./merge-pdf/merge-pdf-tool.tsx";
import { pdfToImageTool, pdfToLongImageTool } from "./pdf-to-image/pdf-to-image-tools.tsx";
import { lockPdfTool, unlockPdfTool } from "./protect-pdf/protect-pdf-tools.tsx";
import { scanPdfTool } from "./scan-pdf/scan-pdf-tool.tsx";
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
