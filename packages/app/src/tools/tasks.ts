import { mergePdf } from "./merge-pdf/merge-pdf.ts";

/** What tools have done apart from the page. */
export const toolTasks = { mergePdf };
