import { PdfPoint } from "@paperlon/engine";
import { toRectangle } from "../layout/box.ts";
import type { Viewer } from "../viewer.ts";
import type { PagePlace } from "./read-links.ts";

export async function goToPlace({ pageNumber, place }: PagePlace, viewer: Viewer): Promise<void> {
  if (!place) return viewer.jumpToPage(pageNumber);
  const geometry = await viewer.getPageGeometry(pageNumber);
  const { x, y } = geometry.toColumn(toRectangle(place));
  // A view that was wider than the page begins above it.
  viewer.jumpTo(new PdfPoint(x, Math.max(geometry.offset, y)));
}
