import { createContext, type PointerEvent as ReactPointerEvent, useContext } from "react";
import type { PointerOwner } from "./hands.ts";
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
