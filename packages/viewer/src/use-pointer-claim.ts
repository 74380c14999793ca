import { createContext, type PointerEvent as ReactPointerEvent, useContext } from "react";
import type { Hands, PointerOwner } from "./hands.ts";

/** The hands on the viewer around. */
export const HandsContext = createContext<Hands | undefined>(undefined);

/**
 * For what lies over the pages and drags by itself: returns a function that takes a pointer from the
 * view, and says whether it could.
 */
export function usePointerClaim(): (event: ReactPointerEvent, owner: PointerOwner) => boolean {
  const hands = useContext(HandsContext);
  return (event, owner) => hands?.claim(event.nativeEvent, owner) ?? false;
}
