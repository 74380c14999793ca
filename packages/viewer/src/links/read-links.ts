import {
  type PdfAnnotation,
  type PdfDestination,
  PdfDocumentLinkAnnotation,
  type PdfPageRotateAngle,
  PdfTextWebLink,
  PdfUriAnnotation,
} from "@paperlon/engine";
import { heldDocument } from "../document/held-document.ts";
import type { Box } from "../layout/box.ts";
import { toAddress } from "./link-address.ts";

/** A place in the document to go to. */
export interface PagePlace {
  readonly pageNumber: number;
  /** What is to be seen there; undefined for all of the page. */
  readonly place: Box | undefined;
  /** How the page is turned: nobody who follows a link waits for the worker. */
  readonly rotation: PdfPageRotateAngle;
}

/** Where a link leads: to an address, or to a place in the document. */
export type LinkTarget = { readonly address: string } | PagePlace;

export interface PageLink {
  readonly bounds: Box;
  readonly target: LinkTarget;
}

/** The links on a page that lead somewhere. */
export function readLinks(pageNumber: number): PageLink[] {
  const { annotations } = heldDocument().pages.at(pageNumber - 1);
  return [...annotations].flatMap((annotation) => {
    const target = readTarget(annotation);
    return target ? [{ bounds: annotation.bounds, target }] : [];
  });
}

function readTarget(annotation: PdfAnnotation): LinkTarget | undefined {
  if (annotation instanceof PdfDocumentLinkAnnotation) {
    return readPlace(annotation.destination);
  }
  let text = "";
  if (annotation instanceof PdfUriAnnotation) text = annotation.uri;
  else if (annotation instanceof PdfTextWebLink) text = annotation.url;
  const address = toAddress(text);
  return address === undefined ? undefined : { address };
}

export function readPlace(destination: PdfDestination | undefined): PagePlace | undefined {
  if (!destination) return undefined;
  const { page, bounds } = destination;
  // The first corner stands for the whole page, however that is turned.
  const place = bounds.x === 0 && bounds.y === 0 ? undefined : bounds;
  const pageNumber = heldDocument().pages.indexOf(page) + 1;
  return { pageNumber, place, rotation: page.rotation };
}
