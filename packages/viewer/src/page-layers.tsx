import type { ReactNode } from "react";
import { AnnotationLayer } from "./annotations/annotation-layer.tsx";
import type { PageLayerProps } from "./document/page-layer.tsx";
import { DrawingLayer } from "./drawings/drawing-layer.tsx";
import { FieldBackgrounds } from "./forms/field-backgrounds.tsx";
import { FormLayer } from "./forms/form-layer.tsx";
import { LinkLayer } from "./links/link-layer.tsx";
import type { OpenDocument } from "./open-document.ts";
import type { PageToCover } from "./pages/pdf-page-view.tsx";
import { SearchLayer } from "./text/search-layer.tsx";
import { SelectionLayer } from "./text/selection-layer.tsx";
import type { Viewer } from "./viewer.ts";

/**
 * What lies over every page, from the bottom up, each with its own models. A layer holds those below
 * it, so the events that they leave alone reach it too. It comes and goes with its page: what people
 * did to the document lives with that.
 */
export const pageLayers: ((page: PageLayerProps, document: OpenDocument) => ReactNode)[] = [
  (page, { form }) => <FieldBackgrounds {...page} form={form} />,
  (page, { drawings }) => <DrawingLayer {...page} drawings={drawings} />,
  (page, { search, selection }) => <SearchLayer {...page} search={search} selection={selection} />,
  (page, { texts, selection }) => <SelectionLayer {...page} texts={texts} selection={selection} />,
  (page, { links }) => <LinkLayer {...page} links={links} />,
  (page, { form }) => <FormLayer {...page} form={form} />,
  (page, { annotations }) => <AnnotationLayer {...page} annotations={annotations} />,
];

interface PageLayersProps extends PageToCover {
  readonly viewer: Viewer;
  readonly document: OpenDocument;
}

/** The layers over one page. */
export function PageLayers({ viewer, document, geometry, hidden }: PageLayersProps) {
  return pageLayers.reduce<ReactNode>(
    (children, build) => build({ viewer, geometry, hidden, children }, document),
    null,
  );
}
