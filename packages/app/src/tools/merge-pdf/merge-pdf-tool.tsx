/*
 * Describes the merging tool: its label, icon and events, its entry in a document's sheet, and how
 * its screen is opened.
 */
import { isPdf } from "../../documents/store/file-system-type.ts";
import type { Tool } from "../../documents/tool.ts";
import { Picture } from "../../elements/icons/picture.tsx";
import { appRouter } from "../../navigation/app-router.ts";

export const mergePdfTool: Tool = {
  // A function, so that the text is looked up in whichever language is passed in.
  label: (tr) => tr.mergePDF,
  picture: MergePicture,
  event: "user_click_merge_pdf",
  sheet: {
    icon: "merge",
    row: "documents",
    event: "user_click_merge",
    isFor: isPdf,
  },
  // The document's file becomes the first one in the choice. Without a document the screen gets
  // `undefined` and begins with an empty choice.
  open: (document) => appRouter.push("MergePdfRoute", { pdfFile: document?.file }),
};

/** Two sheets that become one. */
function MergePicture() {
  // The front sheet is outlined in the background's colour to set it off from the one behind.
  return (
    <Picture width={42} height={42}>
      <rect width="42" height="42" rx="12" fill="var(--brand-light)" />
      <path
        fill="var(--brand-soft)"
        d="M10 12a3 3 0 0 1 3-3h9l5 5v12a3 3 0 0 1-3 3H13a3 3 0 0 1-3-3z"
      />
      <path
        fill="var(--brand)"
        d="M16 17a3 3 0 0 1 3-3h8l5 5v11a3 3 0 0 1-3 3H19a3 3 0 0 1-3-3z"
        stroke="var(--brand-light)"
        strokeWidth="1.5"
      />
      <path stroke="#fff" strokeWidth="2.2" strokeLinecap="round" d="M24 20.5v7M20.5 24h7" />
    </Picture>
  );
}
