import type { PageGeometry } from "@paperlon/viewer";
import { findPlace, keepOnPage, measureRoom, type PlacedLook } from "./placing.ts";

/** The size of a text's letters or of a picture's longer side, in pixels. */
export function sizeOf(look: PlacedLook, { scale }: PageGeometry): number {
  return scale * (look.type === "text" ? look.fontSize : Math.max(look.width, look.height));
}

export function withSize<Look extends PlacedLook>(
  look: Look,
  size: number,
  geometry: PageGeometry,
): Look {
  const factor = size / sizeOf(look, geometry);
  if (look.type === "text") return { ...look, fontSize: look.fontSize * factor };
  return { ...look, width: look.width * factor, height: look.height * factor };
}

/** As large as it is wanted, or as the page has room for it where `arrange` has it stand. */
export function growTo<Look extends PlacedLook>(
  look: Look,
  wanted: number,
  geometry: PageGeometry,
  arrange = (next: Look) => next,
): Look {
  const least = Math.min(wanted, sizeOf(look, geometry));
  for (let size = wanted; size > least; size -= 1) {
    const larger = arrange(withSize(look, size, geometry));
    if (hasRoom(larger, geometry)) return larger;
  }
  return arrange(withSize(look, least, geometry));
}

function hasRoom(look: PlacedLook, geometry: PageGeometry): boolean {
  const place = findPlace(look, geometry);
  const kept = findPlace(keepOnPage(look, geometry), geometry);
  const isMoved = Math.hypot(place.x - kept.x, place.y - kept.y) > 0.01;
  const { width, height } = measureRoom(look, geometry);
  return !isMoved && width <= geometry.view.width && height <= geometry.view.height;
}
