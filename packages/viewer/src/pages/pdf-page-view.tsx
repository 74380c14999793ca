import {
  type CSSProperties,
  memo,
  type ReactNode,
  useLayoutEffect,
  useRef,
  useSyncExternalStore,
} from "react";
import type { PixelGrid } from "../layout/pixel-grid.ts";
import type { PageImage } from "./page-image.ts";
import styles from "./pdf-page-view.module.css";
import type { PdfPageViewState, TileImage } from "./pdf-page-view-state.ts";

/** Puts views of the application's own around or over a page; sizes are as shown, in CSS pixels. */
export type PageBuilder = (
  pageIndex: number,
  content: ReactNode,
  size: { readonly width: number; readonly height: number },
) => ReactNode;

interface PdfPageViewProps {
  readonly view: PdfPageViewState;
  readonly grid: PixelGrid;
  /** As in `StagedPages`. */
  readonly origin: number;
  readonly canShowLoadingIndicator: boolean;
  readonly pageBuilder: PageBuilder | undefined;
}

/** One page: its bitmap, and over it the tile that is sharper. */
export const PdfPageView = memo(function PdfPageView(props: PdfPageViewProps) {
  const { view, grid, origin, canShowLoadingIndicator, pageBuilder } = props;
  const { page, tile, hasFailed } = useSyncExternalStore(view.subscribe, view.getImages);
  const box = grid.pageBox(view.pageNumber);
  const ratio = grid.devicePixelRatio;
  const size = { width: box.width / ratio, height: box.height / ratio };
  const style = { ...size, top: (box.y - origin) / ratio };
  if (!page) {
    const isWaiting = canShowLoadingIndicator && !hasFailed;
    return (
      <div className={styles.page} style={style} data-page={view.pageNumber}>
        {isWaiting && <div className={styles.indicator} />}
      </div>
    );
  }
  const content = (
    <div className={styles.content} style={size}>
      <Bitmap image={page} style={size} />
      {tile && <Bitmap image={tile.image} style={placeTile(tile, grid)} />}
    </div>
  );
  return (
    <div className={styles.page} style={style} data-page={view.pageNumber}>
      {pageBuilder ? pageBuilder(view.pageNumber - 1, content, size) : content}
    </div>
  );
});

function Bitmap({ image, style }: { readonly image: PageImage; readonly style: CSSProperties }) {
  const element = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => element.current!.replaceChildren(image.element), [image]);
  return <div ref={element} className={styles.bitmap} style={style} />;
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
