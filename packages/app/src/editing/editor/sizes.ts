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

/**
 * As large as it is wanted, or as the page has room for it where `arrange` has it stand.
 * @param last the size that this gave before, while a hand goes on
 */
export function growTo<Look extends PlacedLook>(
  look: Look,
  wanted: number,
  geometry: PageGeometry,
  last = 0,
  arrange = (next: Look) => next,
): Look {
  const create = (size: number) => arrange(withSize(look, size, geometry));
  const whole = create(wanted);
  if (hasRoom(whole, geometry)) return whole;
  // Where lines break anew, a text may fit again that was too large, so what fits is not lost on the way.
  let fitting = last > 0 && last < wanted ? last : Math.min(wanted, sizeOf(look, geometry));
  let largest = create(fitting);
  for (let most = wanted; most - fitting > 0.5; ) {
    const size = (fitting + most) / 2;
    const next = create(size);
    if (hasRoom(next, geometry)) [fitting, largest] = [size, next];
    else most = size;
  }
  return largest;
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
