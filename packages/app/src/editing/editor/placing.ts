import { PdfPoint, type PdfRectangle, PdfSize } from "@paperlon/engine";
import {
  type DrawnPicture,
  type DrawnText,
  measureDrawing,
  type PageGeometry,
} from "@paperlon/viewer";

/** What hands can move about a page. */
export type PlacedLook = DrawnText | DrawnPicture;

/** Between it and the page's edges there is always room for the corners of its frame, in pixels. */
export const edge = 18;

/** As far as a finger may stray in a tap, in pixels. */
export const tapSlop = 5;

/** Where it lies in the page's view, in pixels, as it was before its turn. */
export function findPlace(look: PlacedLook, geometry: PageGeometry): PdfRectangle {
  return geometry.findUpright({ ...look.position, ...measureDrawing(look) });
}

export function middleOf({ x, y, width, height }: PdfRectangle): PdfPoint {
  return new PdfPoint(x + width / 2, y + height / 2);
}

/** How much of the page's view it takes with its frame, turned as it is. */
export function measureRoom(look: PlacedLook, geometry: PageGeometry): PdfSize {
  const place = findPlace(look, geometry);
  const [width, height] = [place.width + 2 * edge, place.height + 2 * edge];
  const radians = (look.angle * Math.PI) / 180;
  const [cos, sin] = [Math.abs(Math.cos(radians)), Math.abs(Math.sin(radians))];
  return new PdfSize(width * cos + height * sin, width * sin + height * cos);
}

/** Puts its middle somewhere in the page's view, or as near to that as the page has room for it. */
export function placeAt<Look extends PlacedLook>(
  look: Look,
  middle: PdfPoint,
  geometry: PageGeometry,
): Look {
  const place = findPlace(look, geometry);
  const { view } = geometry;
  const room = measureRoom(look, geometry);
  const x = keepInside(middle.x, room.width / 2, view.width);
  const y = keepInside(middle.y, room.height / 2, view.height);
  const corner = new PdfPoint(x - place.width / 2, y - place.height / 2);
  return { ...look, position: geometry.toPoints.transform(corner) };
}

/** Moves it onto the page as far as it lies beside it. */
export function keepOnPage<Look extends PlacedLook>(look: Look, geometry: PageGeometry): Look {
  return placeAt(look, middleOf(findPlace(look, geometry)), geometry);
}

/** What is too large for the page stands in its middle. */
function keepInside(middle: number, half: number, length: number): number {
  return 2 * half > length ? length / 2 : Math.min(length - half, Math.max(half, middle));
}
