import type { PdfPageRotateAngle } from "@paperlon/engine";
import {
  type CSSProperties,
  memo,
  type ReactNode,
  useLayoutEffect,
  useMemo,
  useRef,
  useSyncExternalStore,
} from "react";
import type { PageAnswers } from "../document/page-answers.ts";
import { usePageAnswer } from "../document/page-layer.tsx";
import type { AnnotationPlaces } from "../document/pdf-viewer-plugin.ts";
import { PageGeometry } from "../layout/page-geometry.ts";
import type { PixelGrid } from "../layout/pixel-grid.ts";
import { useTexts } from "../viewer-texts.ts";
import type { PageImage } from "./page-image.ts";
import styles from "./pdf-page-view.module.css";
import type { PdfPageViewState, TileImage } from "./pdf-page-view-state.ts";

/**
 * Puts views of the application's own around or over a page. The size is in CSS pixels at zoom 1:
 * what is returned is scaled with the page. The geometry comes a moment later, and never for a page
 * that only the renderer can read.
 */
export type PageBuilder = (
  pageIndex: number,
  content: ReactNode,
  size: { readonly width: number; readonly height: number },
  geometry: PageGeometry | undefined,
) => ReactNode;

/** A page that has its bitmap or can't wait for it, and that more than the renderer can read. */
export interface PageToCover {
  readonly geometry: PageGeometry;
  /** As in `PageLayerProps`. */
  readonly hidden: AnnotationPlaces;
}

interface PdfPageViewProps {
  readonly view: PdfPageViewState;
  readonly grid: PixelGrid;
  /** As in `StagedPages`. */
  readonly origin: number;
  readonly canShowLoadingIndicator: boolean;
  readonly rotations: PageAnswers<PdfPageRotateAngle>;
  /** Gives what lies over a page. */
  readonly cover: (page: PageToCover) => ReactNode;
  readonly pageBuilder: PageBuilder | undefined;
}

/** One page: its bitmap, and over it the tile that is sharper. */
export const PdfPageView = memo(function PdfPageView(props: PdfPageViewProps) {
  const { view, grid, origin, canShowLoadingIndicator } = props;
  const { pageNotShown } = useTexts();
  const { page, preview, rotation, hasFailed } = useSyncExternalStore(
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
  return (
    <section className={styles.page} style={style} {...name}>
      {!page && (
        <>
          {preview && <Preview bitmap={preview} />}
          {canShowLoadingIndicator && !hasFailed && <div className={styles.indicator} />}
          {hasFailed && <p className={styles.failure}>{pageNotShown}</p>}
        </>
      )}
      {(page || rotation) && <PageContent {...props} shownSize={shownSize} />}
    </section>
  );
});

interface PageContentProps extends PdfPageViewProps {
  /** In CSS pixels at the present zoom. */
  readonly shownSize: { readonly width: number; readonly height: number };
}

function PageContent(props: PageContentProps) {
  const { view, grid, rotations, cover, pageBuilder, shownSize } = props;
  const { pageNumber } = view;
  const images = useSyncExternalStore(view.subscribe, view.getImages);
  const { page, tile, hidden, covered } = images;
  const rotation = usePageAnswer(rotations, pageNumber) ?? images.rotation;
  const { layout } = grid;
  const geometry = useMemo(
    () => rotation && new PageGeometry(layout, pageNumber, rotation),
    [layout, pageNumber, rotation],
  );
  const { width, height } = layout.pageInfo(pageNumber).pageSize;
  const size = { width, height };
  const content = (
    <div className={styles.content} style={size}>
      {/* Bitmaps have their size on the screen, to the pixel. */}
      <div className={styles.scaled} style={{ ...shownSize, scale: 1 / grid.zoom }}>
        {page && <Bitmap image={page} style={shownSize} />}
        {page && tile && <Bitmap image={tile.image} style={placeTile(tile, grid)} />}
      </div>
      {geometry && cover({ geometry, hidden: covered ?? hidden })}
    </div>
  );
  return (
    <div className={styles.scaled} style={{ ...size, scale: grid.zoom }}>
      {pageBuilder ? pageBuilder(pageNumber - 1, content, size, geometry) : content}
    </div>
  );
}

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
