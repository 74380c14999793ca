import {
  type CSSProperties,
  memo,
  type ReactNode,
  useLayoutEffect,
  useRef,
  useSyncExternalStore,
} from "react";
import type { AnnotationPlaces } from "../document/pdf-viewer-plugin.ts";
import type { PageLayout } from "../layout/page-layout.ts";
import type { PixelGrid } from "../layout/pixel-grid.ts";
import type { PageImage } from "./page-image.ts";
import styles from "./pdf-page-view.module.css";
import type { PdfPageViewState, TileImage } from "./pdf-page-view-state.ts";

/**
 * Puts views of the application's own around or over a page. The size is in CSS pixels at zoom 1:
 * what is returned is scaled with the page.
 */
export type PageBuilder = (
  pageIndex: number,
  content: ReactNode,
  size: { readonly width: number; readonly height: number },
) => ReactNode;

/** A page that has its bitmap. */
export interface PageToCover {
  readonly pageNumber: number;
  readonly layout: PageLayout;
  /** As in `PageLayerProps`. */
  readonly hidden: AnnotationPlaces;
}

interface PdfPageViewProps {
  readonly view: PdfPageViewState;
  readonly grid: PixelGrid;
  /** As in `StagedPages`. */
  readonly origin: number;
  readonly canShowLoadingIndicator: boolean;
  /** Gives what lies over a page. */
  readonly cover: (page: PageToCover) => ReactNode;
  readonly pageBuilder: PageBuilder | undefined;
}

/** One page: its bitmap, and over it the tile that is sharper. */
export const PdfPageView = memo(function PdfPageView(props: PdfPageViewProps) {
  const { view, grid, origin, canShowLoadingIndicator, cover, pageBuilder } = props;
  const { page, preview, tile, hidden, hasFailed } = useSyncExternalStore(
    view.subscribe,
    view.getImages,
  );
  const box = grid.pageBox(view.pageNumber);
  const ratio = grid.devicePixelRatio;
  const shownSize = { width: box.width / ratio, height: box.height / ratio };
  const style = { ...shownSize, top: (box.y - origin) / ratio, "--zoom": grid.zoom };
  const name = {
    "data-page": view.pageNumber,
    "aria-label": `${view.pageNumber}/${grid.layout.pageCount}`,
  };
  if (!page) {
    return (
      <section className={styles.page} style={style} {...name}>
        {preview && <Preview bitmap={preview} />}
        {canShowLoadingIndicator && !hasFailed && <div className={styles.indicator} />}
        {hasFailed && <p className={styles.failure}>This page can't be shown</p>}
      </section>
    );
  }
  const { width, height } = grid.layout.pageInfo(view.pageNumber).pageSize;
  const size = { width, height };
  const content = (
    <div className={styles.content} style={size}>
      {/* Bitmaps have their size on the screen, to the pixel. */}
      <div className={styles.scaled} style={{ ...shownSize, scale: 1 / grid.zoom }}>
        <Bitmap image={page} style={shownSize} />
        {tile && <Bitmap image={tile.image} style={placeTile(tile, grid)} />}
      </div>
      {cover({ pageNumber: view.pageNumber, layout: grid.layout, hidden })}
    </div>
  );
  return (
    <section className={styles.page} style={style} {...name}>
      <div className={styles.scaled} style={{ ...size, scale: grid.zoom }}>
        {pageBuilder ? pageBuilder(view.pageNumber - 1, content, size) : content}
      </div>
    </section>
  );
});

function Bitmap({ image, style }: { readonly image: PageImage; readonly style: CSSProperties }) {
  const element = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => element.current!.replaceChildren(image.element), [image]);
  return <div ref={element} className={styles.bitmap} style={style} />;
}

function Preview({ bitmap }: { readonly bitmap: ImageBitmap }) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const { width, height } = bitmap;
  useLayoutEffect(() => canvas.current!.getContext("2d")!.drawImage(bitmap, 0, 0), [bitmap]);
  return <canvas ref={canvas} className={styles.preview} width={width} height={height} />;
}

/** A tile stays where it lies on the page until the one for the new zoom is there. */
function placeTile({ rect, scale }: TileImage, grid: PixelGrid): CSSProperties {
  const factor = grid.zoom / scale;
  return {
    left: rect.x * factor,
    top: rect.y * factor,
    width: rect.width * factor,
    height: rect.height * factor,
  };
}
