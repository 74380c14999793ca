import { createContext, type PointerEvent as ReactPointerEvent, useContext } from "react";
import type { CvPdfViewerState } from "./cv-pdf-viewer-state.ts";
import type { PointerOwner } from "./hands.ts";

/** For what lies over the pages or beside them: the viewer around. */
export const ViewerContext = createContext<CvPdfViewerState | undefined>(undefined);

/**
 * For what lies over the pages and drags by itself: returns a function that takes a pointer from the
 * view, and says whether it could.
 */
export function usePointerClaim(): (event: ReactPointerEvent, owner: PointerOwner) => boolean {
  const viewer = useContext(ViewerContext);
  return (event, owner) => viewer?.hands.claim(event.nativeEvent, owner) ?? false;
}
