/*
 * Describes the tool that scans paper into a PDF. It works on no existing document: scanPdf takes
 * no arguments, so a document passed to open is ignored.
 */
import type { Tool } from "../../documents/tool.ts";
import { Picture } from "../../elements/icons/picture.tsx";
import { scanPdf } from "./scan-pdf.ts";

export const scanPdfTool: Tool = {
  label: (tr) => tr.scanPDF,
  picture: ScanPicture,
  event: "user_click_scan_pdf",
  startsAtOnce: true,
  open: scanPdf,
};

/** A sheet under the corners of a viewfinder. */
function ScanPicture() {
  // The four corners are one path with relative moves, so a change to one corner shifts those
  // after it. The white lines come last, to lie on top of the sheet.
  return (
    <Picture width={42} height={42}>
      <rect width="42" height="42" rx="12" fill="#fff1e2" />
      <rect x="14" y="11.5" width="14" height="19" rx="2.5" fill="var(--orange)" />
      <path
        stroke="var(--orange)"
        strokeWidth="2.2"
        strokeLinecap="round"
        strokeLinejoin="round"
        d="M9 14v-3a3 3 0 0 1 3-3h2m14 0h2a3 3 0 0 1 3 3v3m0 14v3a3 3 0 0 1-3 3h-2m-14 0h-2a3 3 0 0 1-3-3v-3"
      />
      <path stroke="#fff" strokeWidth="2" strokeLinecap="round" d="M17 17h8m-8 4h8m-8 4h5" />
    </Picture>
  );
}
