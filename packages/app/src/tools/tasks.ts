import { convertImagesToPdf } from "./image-to-pdf/image-to-pdf.ts";
import { mergePdf } from "./merge-pdf/merge-pdf.ts";
import { mergeImages } from "./pdf-to-image/merge-images.ts";
import { removePasswordPdf, setPasswordPdf } from "./protect-pdf/protect-pdf.ts";
import { makeScan } from "./scan-pdf/make-scan.ts";
import { splitPdf } from "./split-pdf/split-pdf.ts";

/** What tools have done apart from the page. */
export const toolTasks = {
  mergeImages,
  mergePdf,
  splitPdf,
  removePasswordPdf,
  setPasswordPdf,
  convertImagesToPdf,
  makeScan,
};
