// ISO 32000-2, 12.3.2: destinations.

import { PdfPoint } from "../geometry.ts";
import {
  type IPdfPrimitive,
  PdfArray,
  PdfDictionary,
  PdfName,
  PdfNumber,
  PdfReferenceHolder,
} from "../primitives/index.ts";
import { PdfDestination, type PdfDestinationMode } from "./pdf-destination.ts";
import type { PdfDocument } from "./pdf-document.ts";

/** The ways to show a page, by the names that files have for them. */
const modes = new Map<string | undefined, PdfDestinationMode>([
  ["XYZ", "location"],
  ["Fit", "fitToPage"],
  ["FitB", "fitToPage"],
  ["FitV", "fitToPage"],
  ["FitBV", "fitToPage"],
  ["FitH", "fitH"],
  ["FitBH", "fitH"],
  ["FitR", "fitR"],
]);

/** Where a link or an entry of the outline leads to in its own document. */
export function readTarget(
  document: PdfDocument,
  source: PdfDictionary,
): PdfDestination | undefined {
  if (source.containsKey("Dest")) return readDestination(document, source.resolve("Dest"));
  const action = source.getDictionary("A");
  // Others lead to another document, or do something else.
  const isHere = (action?.getName("S") ?? "GoTo") === "GoTo";
  return isHere ? readDestination(document, action?.resolve("D")) : undefined;
}

/** The place that an array, or a name for one, leads to in a document; undefined unless that is on one of its pages. */
function readDestination(
  document: PdfDocument,
  target: IPdfPrimitive | undefined,
): PdfDestination | undefined {
  const array =
    target instanceof PdfArray ? target : target && document.helper.getNamedDestination(target);
  const dictionary = array?.at(0) instanceof PdfReferenceHolder && array.resolve(0);
  const page = dictionary instanceof PdfDictionary && document.pages.getPage(dictionary);
  if (!array || !page || document.pages.indexOf(page) < 0) return undefined;

  const name = array.resolve(1);
  const mode = name instanceof PdfName ? modes.get(name.value) : undefined;
  const { fromNative } = page.helper;
  if (mode === "fitR") {
    const corners = new PdfArray(array.elements.slice(2, 6));
    if (corners.toNumbers()?.length !== 4) return undefined;
    return PdfDestination.fromBounds(page, fromNative.transformBounds(corners.toRectangle()));
  }
  if (!mode) return undefined;
  const numberAt = (index: number) => {
    const value = array.resolve(index);
    return value instanceof PdfNumber ? value.value : undefined;
  };
  const left = mode === "location" ? numberAt(2) : undefined;
  const top = { location: numberAt(3), fitH: numberAt(2), fitToPage: undefined }[mode];
  const { x, y } = fromNative.transform(new PdfPoint(left ?? 0, top ?? 0));
  // What a file leaves out is the edge of the page.
  const location = new PdfPoint(left === undefined ? 0 : x, top === undefined ? 0 : y);
  const destination = new PdfDestination(page, location);
  destination.mode = mode;
  if (mode === "location") destination.zoom = numberAt(4) ?? 0;
  return destination;
}
