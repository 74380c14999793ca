/*
 * Shows the target's box, placed by the rotation that was read with it, or else its page, then
 * reports the link.
 */
import { toRectangle } from "../layout/box.ts";
import type { Viewer } from "../viewer.ts";
import type { PagePlace } from "./read-links.ts";

export function goToPlace({ pageNumber, place, rotation }: PagePlace, viewer: Viewer): void {
  if (place) viewer.goTo(toRectangle(place), viewer.findPageGeometry(pageNumber, rotation));
  else viewer.jumpToPage(pageNumber);
  viewer.reportLink();
}
