import { type ComponentType, type ReactNode, useContext, useEffect, useState } from "react";
import type { CvPdfViewerState } from "../cv-pdf-viewer-state.ts";
import type { PageGeometry } from "../layout/page-geometry.ts";
import type { PageLayout } from "../layout/page-layout.ts";
import { ViewerContext } from "../viewer-context.ts";
import styles from "./page-layers.module.css";

export interface PageLayerProps {
  readonly viewer: CvPdfViewerState;
  readonly geometry: PageGeometry;
  /** The layers below. */
  readonly children: ReactNode;
}

/**
 * What lies over every page, from the bottom up: text, links, form fields, annotations. A layer holds
 * those below it, so the events that they leave alone reach it too. It comes and goes with its page:
 * what people did to the document lives with that.
 */
export const pageLayers: ComponentType<PageLayerProps>[] = [];

interface PageLayersProps {
  readonly pageNumber: number;
  readonly layout: PageLayout;
}

/** The layers over one page. A page that only the renderer can read is shown without them. */
export function PageLayers({ pageNumber, layout }: PageLayersProps) {
  const viewer = useContext(ViewerContext)!;
  const [geometry, setGeometry] = useState<PageGeometry>();
  // Another layout gives another geometry.
  useEffect(() => {
    if (pageLayers.length === 0) return;
    viewer.getPageGeometry(pageNumber).then(setGeometry, () => undefined);
  }, [viewer, pageNumber, layout]);
  if (!geometry) return null;
  return pageLayers.reduce<ReactNode>(
    (below, Layer) => (
      <Layer viewer={viewer} geometry={geometry}>
        {below}
      </Layer>
    ),
    null,
  );
}

interface PointsBoxProps {
  readonly geometry: PageGeometry;
  readonly children: ReactNode;
}

/**
 * Holds what has its place in the document: a CSS pixel in it is a point of the unturned page.
 * Pointers go through to the layers below, except on what has `pointer-events: auto`.
 */
export function PointsBox({ geometry, children }: PointsBoxProps) {
  const { width, height } = geometry.size;
  const transform = `matrix(${geometry.toPixels.elements})`;
  return (
    <div className={styles.points} style={{ width, height, transform }}>
      {children}
    </div>
  );
}
