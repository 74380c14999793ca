import type { PdfPoint } from "@paperlon/engine";
import {
  createContext,
  type MouseEvent as ReactMouseEvent,
  type PointerEvent as ReactPointerEvent,
  useContext,
} from "react";
import type { PageGeometry } from "./layout/page-geometry.ts";
import type { PointerOwner } from "./pointer-claim.ts";
import type { Viewer } from "./viewer.ts";

/** For what lies over the pages: the viewer around. */
export const ViewerContext = createContext<Viewer | undefined>(undefined);

/**
 * For what lies over the pages and drags by itself: returns a function that takes a pointer from the
 * view, and says whether it could.
 */
export function usePointerClaim(): (event: ReactPointerEvent, owner: PointerOwner) => boolean {
  const viewer = useContext(ViewerContext);
  return (event, owner) => viewer?.hands.claim(event.nativeEvent, owner) ?? false;
}

/**
 * For what lies over the pages: returns a function that says where on a page an event happened, in points
 * of the unturned page. It may lie beside the page.
 */
export function useLocate(): (
  event: MouseEvent | ReactMouseEvent,
  geometry: PageGeometry,
) => PdfPoint {
  const viewer = useContext(ViewerContext);
  return (event, geometry) => {
    return viewer!.locate("nativeEvent" in event ? event.nativeEvent : event, geometry);
  };
}
