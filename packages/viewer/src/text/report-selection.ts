import type { PdfRectangle } from "@paperlon/engine";
import type { Viewer } from "../viewer.ts";
import type { SelectedText, TextSelection } from "./text-selection.ts";

export interface PdfTextSelectionChangedDetails {
  /** Undefined without a selection, and while a hand is changing it or the pages move. */
  readonly selectedText: string | undefined;
  /** Where it lies in the browser's window, in CSS pixels, for what an application puts beside it. */
  readonly globalSelectedRegion: PdfRectangle | undefined;
}

/** Reports when text was selected, and when it no longer is. */
export function reportSelection(
  selection: TextSelection,
  viewer: Viewer,
  report: (details: PdfTextSelectionChangedDetails) => void,
): void {
  let reported: SelectedText | undefined;
  selection.addListener(async () => {
    const { placed } = selection;
    if (placed === reported) return;
    reported = placed;
    if (!placed) return report({ selectedText: undefined, globalSelectedRegion: undefined });
    const geometry = await viewer.getPageGeometry(placed.pageNumber).catch(() => undefined);
    // The document may be closed by now.
    if (!geometry || placed !== reported) return;
    report({
      selectedText: selection.copiedText,
      globalSelectedRegion: viewer.hands.toWindow(viewer.find(selection.bounds!, geometry)),
    });
  });
}
