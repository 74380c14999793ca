/*
 * Describes two tools that turn a PDF into pictures and share the same screens. Opened with a
 * document, a tool goes straight to the page preview; without one, it goes to the screen where a
 * PDF is picked first. What sets the long picture apart on the way is a single flag in the route's
 * values.
 */
import type { FileModel } from "../../documents/store/file-model.ts";
import { isPdf } from "../../documents/store/file-system-type.ts";
import type { Tool, ToolInSheet } from "../../documents/tool.ts";
import { Picture } from "../../elements/icons/picture.tsx";
import type { IconName } from "../../elements/icons/shapes.tsx";
import { appRouter } from "../../navigation/app-router.ts";

export const pdfToImageTool: Tool = {
  label: (tr) => tr.pdfToImages,
  picture: ImagePicture,
  event: "user_click_pdf_to_image",
  sheet: sheetWith("image"),
  open: (pdfModel) => open(pdfModel, false),
};

export const pdfToLongImageTool: Tool = {
  label: (tr) => tr.pdfToLongImages,
  picture: LongImagePicture,
  event: "click_pdf_to_LImage",
  sheet: sheetWith("longImage"),
  open: (pdfModel) => open(pdfModel, true),
};

/**
 * Builds the sheet entry for both tools. They differ there by icon alone, and isPdf keeps the
 * entry to PDF files.
 */
function sheetWith(icon: IconName): ToolInSheet {
  return { icon, row: "pictures", event: "user_click_convert", isFor: isPdf };
}

/**
 * The flag has two names: isLong on the preview route and isLongImage on the choice route, whose
 * screen passes it on as isLong.
 */
function open(pdfModel: FileModel | undefined, isLong: boolean): void {
  if (pdfModel) appRouter.push("PdfToImagePreviewRoute", { pdfModel, isLong });
  else appRouter.push("PdfToImageRoute", { isLongImage: isLong });
}

function ImagePicture() {
  return (
    <Picture width={42} height={42}>
      <rect width="42" height="42" rx="12" fill="#e6f3ea" />
      <rect x="9" y="11" width="24" height="20" rx="3.5" fill="var(--green)" />
      <circle cx="16" cy="17.5" r="2.3" fill="#fff" />
      <path
        fill="#a9d5b5"
        d="m9 27 7-6 4.5 4 5-6.500L33 26v1.500a3.5 3.5 0 0 1-3.5 3.500h-17A3.5 3.5 0 0 1 9 27.500z"
      />
    </Picture>
  );
}

/** Two pages below each other in one frame. */
function LongImagePicture() {
  // After the first z the pen is back at 12.5 18, so "m0 11.5" starts the second page at a height
  // of 29.5. Moving the first start moves the second with it.
  return (
    <Picture width={42} height={42}>
      <rect width="42" height="42" rx="12" fill="#e6f3ea" />
      <rect x="12.5" y="7" width="17" height="28" rx="3.5" fill="var(--green)" />
      <path
        fill="#a9d5b5"
        d="m12.5 18 5-4.5 3.5 3 3.5-4 5 5V20h-17zm0 11.5 5-4.5 3.5 3 3.5-4 5 5v2.500A3.5 3.5 0 0 1 26 35H16a3.5 3.5 0 0 1-3.5-3.500z"
      />
    </Picture>
  );
}
