/*
 * Checks where the menu of a selection gets its top left corner, in a window of 400 by 800 unless
 * a case brings its own.
 */
import { PdfRectangle, PdfSize } from "@paperlon/engine";
import { expect, test } from "vitest";
import { placeMenu } from "../../src/text/place-menu.ts";

const phone = new PdfSize(400, 800);

// The first case fits a menu 191 wide and 216 high with a gap of 32: the selection's middle is at
// 200, and 200 - 95.5 = 104.5; above it, 700 - 32 - 216 = 452.
test.each([
  {
    what: "above a selection near the bottom",
    selection: [150, 700, 100, 20],
    place: [104.5, 452],
  },
  { what: "below one near the top", selection: [150, 20, 100, 20], place: [104.5, 72] },
  { what: "inside the right edge", selection: [380, 700, 20, 20], place: [177, 452] },
  { what: "inside the left edge", selection: [0, 20, 20, 20], place: [32, 72] },
  {
    what: "beside one in a wide window",
    selection: [600, 100, 100, 20],
    view: new PdfSize(1000, 300),
    place: [377, 32],
  },
  { what: "over one that leaves no room", selection: [50, 240, 300, 320], place: [104.5, 292] },
  {
    what: "above one with half the room at twice the zoom",
    selection: [50, 240, 300, 400],
    zoom: 2,
    place: [104.5, 32],
  },
  { what: "nowhere while it is out of sight", selection: [50, -20, 300, 20], place: undefined },
])("places the menu $what", ({ selection, view = phone, zoom = 1, place }) => {
  const [x, y, width, height] = selection;
  const corner = placeMenu(new PdfRectangle(x, y, width, height), view, zoom);
  expect(corner && [corner.x, corner.y]).toEqual(place);
});
