import { toRectangle } from "../layout/box.ts";
import type { Viewer } from "../viewer.ts";
import type { PagePlace } from "./read-links.ts";

export async function goToPlace({ pageNumber, place }: PagePlace, viewer: Viewer): Promise<void> {
  if (place) {
    const start = viewer.pageNumber;
    const geometry = await viewer.getPageGeometry(pageNumber);
    // Who got tired of waiting reads on elsewhere.
    if (viewer.pageNumber !== start) return;
    viewer.goTo(toRectangle(place), geometry);
  } else {
    viewer.jumpToPage(pageNumber);
  }
  viewer.reportLink();
}
