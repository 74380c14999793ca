/*
 * Pairs the tools' route names with the components that show them; the keys must match the names
 * that tools push, such as SplitPdfRoute, so a renamed route changes in both places.
 */
import { ImageToPdfScreen } from "./image-to-pdf/image-to-pdf-screen.tsx";
import { MergePdfScreen } from "./merge-pdf/merge-pdf-screen.tsx";
import { PdfToImagePreviewScreen, PdfToImageScreen } from "./pdf-to-image/pdf-to-image-screen.tsx";
import { LockPdfScreen, UnlockPdfScreen } from "./protect-pdf/protect-pdf-screens.tsx";
import { PdfFilePickerScreen, SplitPdfScreen } from "./split-pdf/split-pdf-screen.tsx";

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
