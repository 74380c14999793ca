/*
 * Describes the split tool to whatever lists tools, with its label, picture, events and an entry
 * in a sheet for files that isPdf accepts. Opened with a file it goes straight to the pages;
 * without one it goes to the picker, which leads to the same route.
 */
import { isPdf } from "../../documents/store/file-system-type.ts";
import type { Tool } from "../../documents/tool.ts";
import { Picture } from "../../elements/icons/picture.tsx";
import { appRouter } from "../../navigation/app-router.ts";

export const splitPdfTool: Tool = {
  label: (tr) => tr.splitPDF,
  picture: SplitPicture,
  event: "user_click_split_pdf",
  sheet: {
    icon: "split",
    row: "documents",
    event: "user_click_split",
    isFor: isPdf,
  },
  open: (pdfModel) => {
    if (pdfModel) appRouter.push("SplitPdfRoute", { pdfModel });
    else appRouter.push("PdfFilePickerRoute");
  },
};

/** A sheet in two halves. */
function SplitPicture() {
  // The last path is the cut, four dashes of 3 units with gaps of 3.5, from 8 down to 30.5.
  return (
    <Picture width={42} height={42}>
      <rect width="42" height="42" rx="12" fill="var(--brand-light)" />
      <path fill="var(--brand-soft)" d="M9 13a3 3 0 0 1 3-3h6.5v22H12a3 3 0 0 1-3-3z" />
      <path fill="var(--brand)" d="M23.5 10H28l5 5v14a3 3 0 0 1-3 3h-6.500z" />
      <path
        stroke="var(--brand)"
        strokeWidth="1.8"
        strokeLinecap="round"
        d="M21 8v3m0 3.500v3m0 3.500v3m0 3.500v3"
      />
    </Picture>
  );
}
