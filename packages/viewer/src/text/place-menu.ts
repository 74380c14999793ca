import { PdfPoint, type PdfRectangle, type PdfSize } from "@paperlon/engine";

export const menuWidth = 191;
export const menuHeight = 216;

/** Between the menu and the selection, and between the menu and the viewer's edges. */
const margin = 32;

/**
 * Where a menu's top left corner goes: on the side of the selection that has the most room, or over
 * it where none has enough. Nowhere while the selection is out of sight.
 */
export function placeMenu(
  selection: PdfRectangle,
  { width, height }: PdfSize,
  zoom: number,
): PdfPoint | undefined {
  const { x, y, right, bottom } = selection;
  if (right <= 0 || x >= width || bottom <= 0 || y >= height) return undefined;
  const left = x + selection.width / 2 - menuWidth / 2;
  const top = y + selection.height / 2 - menuHeight / 2;
  const sides = [
    { room: y, needed: menuHeight, left, top: y - menuHeight - margin },
    { room: x, needed: menuWidth, left: x - menuWidth - margin, top },
    { room: height - bottom, needed: menuHeight, left, top: bottom + margin },
    { room: width - right, needed: menuWidth, left: right + margin, top },
  ];
  const most = Math.max(...sides.map(({ room }) => room));
  const side = sides.find(({ room, needed }) => room === most && room >= (needed + margin) / zoom);
  return new PdfPoint(
    keepWithin(side?.left ?? left, width - menuWidth),
    keepWithin(side?.top ?? top, height - menuHeight),
  );
}

function keepWithin(start: number, room: number): number {
  return Math.max(margin, Math.min(start, room - margin));
}
