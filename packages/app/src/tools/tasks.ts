import { mergePdf } from "./merge-pdf/merge-pdf.ts";
import { removePasswordPdf, setPasswordPdf } from "./protect-pdf/protect-pdf.ts";

/** What tools have done apart from the page. */
export const toolTasks = { mergePdf, setPasswordPdf, removePasswordPdf };
