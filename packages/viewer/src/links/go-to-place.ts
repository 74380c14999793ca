import { toRectangle } from "../layout/box.ts";
import type { Viewer } from "../viewer.ts";
import type { PagePlace } from "./read-links.ts";

export async function goToPlace({ pageNumber, place }: PagePlace, viewer: Viewer): Promise<void> {
  if (place) viewer.goTo(toRectangle(place), await viewer.getPageGeometry(pageNumber));
  else viewer.jumpToPage(pageNumber);
  viewer.reportLink();
}
