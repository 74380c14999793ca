import { type ComponentType, type ReactNode, useContext, useMemo } from "react";
import { AnnotationLayer } from "./annotations/annotation-layer.tsx";
import { type PageLayerProps, usePageAnswer } from "./document/page-layer.tsx";
import type { AnnotationPlaces } from "./document/pdf-viewer-plugin.ts";
import { FormLayer } from "./forms/form-layer.tsx";
import { PageGeometry } from "./layout/page-geometry.ts";
import type { PageLayout } from "./layout/page-layout.ts";
import { LinkLayer } from "./links/link-layer.tsx";
import { SearchLayer } from "./text/search-layer.tsx";
import { SelectionLayer } from "./text/selection-layer.tsx";
import { ViewerContext } from "./viewer-context.ts";

/**
 * What lies over every page, from the bottom up: text, links, form fields, annotations. A layer holds
 * those below it, so the events that they leave alone reach it too. It comes and goes with its page:
 * what people did to the document lives with that.
 */
export const pageLayers: ComponentType<PageLayerProps>[] = [
  SearchLayer,
  SelectionLayer,
  LinkLayer,
  FormLayer,
  AnnotationLayer,
];

interface PageLayersProps {
  readonly pageNumber: number;
  readonly layout: PageLayout;
  /** As in `PageLayerProps`. */
  readonly hidden: AnnotationPlaces;
}

/** The layers over one page. A page that only the renderer can read is shown without them. */
export function PageLayers({ pageNumber, layout, hidden }: PageLayersProps) {
  const viewer = useContext(ViewerContext)!;
  const rotation = usePageAnswer(viewer.document!.rotations, pageNumber);
  const geometry = useMemo(
    () => rotation && new PageGeometry(layout, pageNumber, rotation),
    [layout, pageNumber, rotation],
  );
  if (!geometry) return null;
  return pageLayers.reduce<ReactNode>(
    (below, Layer) => (
      <Layer viewer={viewer} geometry={geometry} hidden={hidden}>
        {below}
      </Layer>
    ),
    null,
  );
}
