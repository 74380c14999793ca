// ISO 32000-2, 12.5.6: annotation types.

import { dereference, PdfArray, type PdfDictionary, PdfNumber } from "../primitives/index.ts";
import type { AnnotationSource, PdfAnnotation } from "./pdf-annotation.ts";
import { PdfLineAnnotation } from "./pdf-line-annotation.ts";
import {
  PdfDocumentLinkAnnotation,
  PdfTextWebLink,
  PdfUriAnnotation,
} from "./pdf-link-annotations.ts";
import { PdfPopupAnnotation } from "./pdf-popup-annotation.ts";
import {
  PdfEllipseAnnotation,
  PdfPolygonAnnotation,
  PdfRectangleAnnotation,
} from "./pdf-shape-annotations.ts";
import { PdfTextMarkupAnnotation } from "./pdf-text-markup-annotation.ts";

type Kind = new (source: AnnotationSource) => PdfAnnotation;

/** The object for an annotation of a file; undefined for the kinds that have none, and without a place on the page. */
export function createAnnotation(source: AnnotationSource): PdfAnnotation | undefined {
  const { element } = source;
  if (!element.getRectangle("Rect")) return undefined;
  const Kind = findKind(element);
  return Kind && new Kind(source);
}

function findKind(annotation: PdfDictionary): Kind | undefined {
  const subtype = annotation.getName("Subtype")?.toLowerCase();
  switch (subtype) {
    case "link":
      return findLinkKind(annotation);
    case "text":
      // A reply belongs to the note that it answers.
      return annotation.containsKey("IRT") ? undefined : PdfPopupAnnotation;
    case "line":
      return PdfLineAnnotation;
    case "circle":
      return PdfEllipseAnnotation;
    case "square":
      return PdfRectangleAnnotation;
    case "polygon":
      return PdfPolygonAnnotation;
    case "highlight":
    case "underline":
    case "squiggly":
    case "strikeout":
      return PdfTextMarkupAnnotation;
  }
  return undefined;
}

function findLinkKind(annotation: PdfDictionary): Kind | undefined {
  const action = annotation.getDictionary("A")?.getName("S");
  if (action === undefined || action === "GoTo") return PdfDocumentLinkAnnotation;
  if (action !== "URI") return undefined;
  const border = annotation.getArray("Border");
  return border && !isVisible(border) ? PdfTextWebLink : PdfUriAnnotation;
}

/** Whether any number of a border is 1 at least, those of its dashes included. */
function isVisible(border: PdfArray): boolean {
  const values = border.elements.map(dereference).flatMap((value) => {
    return value instanceof PdfArray ? value.elements.map(dereference) : [value];
  });
  return values.some((value) => value instanceof PdfNumber && value.value >= 1);
}
