import type { PageGeometry } from "@paperlon/viewer";
import { findPlace, measureRoom, middleOf, type PlacedLook } from "./placing.ts";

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

/** What may come of rounding, in pixels. */
const slack = 0.01;

/** Whether the page has room for it where it stands. */
function hasRoom(look: PlacedLook, geometry: PageGeometry): boolean {
  const { x, y } = middleOf(findPlace(look, geometry));
  const room = measureRoom(look, geometry);
  const { view } = geometry;
  const isInside = (middle: number, length: number, available: number) =>
    Math.abs(middle - available / 2) <= (available - length) / 2 + slack;
  return isInside(x, room.width, view.width) && isInside(y, room.height, view.height);
}
