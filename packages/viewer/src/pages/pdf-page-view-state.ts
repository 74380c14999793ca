import { type PdfPageRotateAngle, PdfRectangle, PdfSize } from "@paperlon/engine";
import { ChangeNotifier } from "../change-notifier.ts";
import {
  type AnnotationPlaces,
  noPlaces,
  type PdfViewerPlugin,
} from "../document/pdf-viewer-plugin.ts";
import type { PixelGrid } from "../layout/pixel-grid.ts";
import { bitmapSize, shrinkage } from "./bitmap-size.ts";
import { PageImage } from "./page-image.ts";

/** A page that only flies by needs no bitmap. */
const requestDelay = 70;

const maxAttempts = 3;
const retryDelay = 500;

/** The sharp part of a page that is too large to be shown sharp as a whole. */
export interface TileImage {
  readonly image: PageImage;
  /** Its place on the page in device pixels at `scale` device pixels per layout pixel. */
  readonly rect: PdfRectangle;
  readonly scale: number;
}

export interface PageImages {
  readonly page: PageImage | undefined;
  /** How the page looked when it was painted before. */
  readonly preview: ImageBitmap | undefined;
  readonly tile: TileImage | undefined;
  /** What both leave out, since something else shows it. */
  readonly hidden: AnnotationPlaces;
  /** What is shown over the page before a bitmap leaves it out: somebody goes on there. */
  readonly covered: AnnotationPlaces | undefined;
  /** How such a page is turned, which the document's worker may say late. */
  readonly rotation: PdfPageRotateAngle | undefined;
  /** The renderer gave nothing, even after some attempts. */
  readonly hasFailed: boolean;
}

const noImages: PageImages = {
  page: undefined,
  preview: undefined,
  tile: undefined,
  hidden: noPlaces,
  covered: undefined,
  rotation: undefined,
  hasFailed: false,
};

/** The bitmaps of one page: asks the renderer for them, keeps them and lets them go. */
export class PdfPageViewState extends ChangeNotifier {
  readonly pageNumber: number;
  readonly #plugin: PdfViewerPlugin;
  readonly #onChange: () => void;
  #images: PageImages;
  #pageImageTimer: ReturnType<typeof setTimeout> | undefined;
  #pageImageRequest: AbortController | undefined;
  #tileImageRequest: AbortController | undefined;
  #attempts = 0;

  /** `onChange` is told of every page bitmap that arrives. */
  constructor(plugin: PdfViewerPlugin, pageNumber: number, onChange: () => void) {
    super();
    this.#plugin = plugin;
    this.#images = { ...noImages, preview: plugin.previews.get(pageNumber) };
    this.pageNumber = pageNumber;
    this.#onChange = onChange;
  }

  readonly getImages = (): PageImages => this.#images;

  /** Whether the page has its bitmap, or will not get one. */
  isReady(grid: PixelGrid): boolean {
    return this.#images.hasFailed || this.#missingSize(grid) === undefined;
  }

  /** Shows what lies over the page without waiting for its bitmap. */
  cover(rotation: PdfPageRotateAngle): void {
    this.#replace({ covered: this.#plugin.getHidden(this.pageNumber), rotation });
  }

  /** Asks for the page's bitmap a little later, if it is still wanted then. */
  getPageImage(grid: () => PixelGrid, delay = this.#isOutdated ? 0 : requestDelay): void {
    if (this.#pageImageTimer !== undefined || this.#pageImageRequest || this.isReady(grid()))
      return;
    this.#pageImageTimer = setTimeout(async () => {
      this.#pageImageTimer = undefined;
      const size = this.#missingSize(grid());
      if (!size) return;
      const isDone = await this.#requestPageImage(size, grid());
      if (isDone) this.#onChange();
      else if (isDone === false) this.getPageImage(grid, this.#attempts * retryDelay);
    }, delay);
  }

  /** Asks for the part of the page that lies in `view`, device pixels of the column, if it helps. */
  async getTileImage(grid: PixelGrid, view: PdfRectangle): Promise<void> {
    if (!this.#isTileMode(grid) || this.#isOutdated) return;
    const rect = visiblePart(grid.pageBox(this.pageNumber), view);
    const { tile } = this.#images;
    if (!rect || (tile?.scale === grid.scale && tile.rect.equals(rect))) return;
    this.#tileImageRequest?.abort();
    const request = new AbortController();
    this.#tileImageRequest = request;
    try {
      const { hidden } = this.#images;
      const tile = await this.#paintTile({ rect, scale: grid.scale, hidden }, grid, request.signal);
      if (request.signal.aborted) tile.image.close();
      else this.#replace({ tile });
    } catch {
      // The page bitmap stays below, and the next movement asks again.
    }
    if (this.#tileImageRequest === request) this.#tileImageRequest = undefined;
  }

  /** A page that is shown sharp as a whole needs no tile: an old one would lie on it like a patch. */
  dropTileImage(grid: PixelGrid): void {
    if (this.#isTileMode(grid)) return;
    this.#tileImageRequest?.abort();
    if (this.#images.tile) this.#replace({ tile: undefined });
  }

  /** Lets other pages go first: what the renderer hasn't begun costs it nothing. */
  dropPageImageRequest(): void {
    clearTimeout(this.#pageImageTimer);
    this.#pageImageTimer = undefined;
    this.#pageImageRequest?.abort();
    this.#pageImageRequest = undefined;
  }

  /** Lets the bitmaps go and drops what was asked for. */
  clearPageImage(): void {
    this.dropPageImageRequest();
    this.#tileImageRequest?.abort();
    this.#attempts = 0;
    this.#replace(noImages);
  }

  /** Returns whether the bitmap came; nothing when nobody wants it any more. */
  async #requestPageImage(size: PdfSize, grid: PixelGrid): Promise<boolean | undefined> {
    const request = new AbortController();
    this.#pageImageRequest = request;
    const { signal } = request;
    const hidden = this.#plugin.getHidden(this.pageNumber);
    try {
      const page = await PageImage.show(
        await this.#plugin.getPage(this.pageNumber, size, hidden, signal),
        true,
      );
      if (page.preview) this.#plugin.previews.keep(this.pageNumber, page.preview);
      const isOther = hidden !== this.#images.hidden;
      const tile = isOther ? await this.#repaintTile(hidden, grid, signal) : this.#images.tile;
      if (signal.aborted) {
        page.close();
        if (isOther) tile?.image.close();
        return undefined;
      }
      this.#attempts = 0;
      const isLatest = hidden === this.#plugin.getHidden(this.pageNumber);
      const covered = isLatest ? undefined : this.#images.covered;
      // Both at once, and with them what is shown in place of the hidden.
      this.#replace({ page, tile, hidden, covered });
      return true;
    } catch {
      if (request.signal.aborted) return undefined;
      this.#attempts += 1;
      if (this.#attempts === maxAttempts) this.#replace({ hasFailed: true });
      return false;
    } finally {
      if (this.#pageImageRequest === request) this.#pageImageRequest = undefined;
    }
  }

  async #paintTile(
    { rect, scale, hidden }: Omit<TileImage, "image"> & Pick<PageImages, "hidden">,
    grid: PixelGrid,
    signal: AbortSignal,
  ): Promise<TileImage> {
    const pointScale = scale * this.#layoutPixelsPerPoint(grid);
    const { x, y, width, height } = rect;
    const corner = { x: x / pointScale, y: y / pointScale };
    const { pageNumber } = this;
    const request = { pageNumber, scale: pointScale, ...corner, width, height, hidden };
    const image = await PageImage.show(await this.#plugin.getTileImage(request, signal));
    return { image, rect, scale };
  }

  /** Gives what is to lie where the present tile does, if that is still there by then. */
  async #repaintTile(
    hidden: AnnotationPlaces,
    grid: PixelGrid,
    signal: AbortSignal,
  ): Promise<TileImage | undefined> {
    this.#tileImageRequest?.abort();
    const { tile } = this.#images;
    const newTile =
      tile && (await this.#paintTile({ ...tile, hidden }, grid, signal).catch(() => undefined));
    if (this.#images.tile) return newTile;
    newTile?.image.close();
    return undefined;
  }

  /** Whether other annotations are to be hidden than the bitmaps leave out. */
  get #isOutdated(): boolean {
    const { page, hidden } = this.#images;
    return page !== undefined && hidden !== this.#plugin.getHidden(this.pageNumber);
  }

  /** The size of the bitmap that the page lacks. */
  #missingSize(grid: PixelGrid): PdfSize | undefined {
    const page = this.#isOutdated ? undefined : this.#images.page;
    if (this.#isTileMode(grid)) {
      return page ? undefined : bitmapSize(grid.layout.pointSizes[this.pageNumber - 1]);
    }
    const { width, height } = grid.pageBox(this.pageNumber);
    return page?.width === width && page.height === height ? undefined : new PdfSize(width, height);
  }

  /** Whether a bitmap of the whole page would be too large, or larger than it is worth. */
  #isTileMode(grid: PixelGrid): boolean {
    const pixels = this.#layoutPixelsPerPoint(grid);
    const isTooLarge = shrinkage(grid.pageBox(this.pageNumber).size) < 1;
    return pixels < 0.5 || grid.zoom > 1.75 || grid.zoom * pixels > 2 || isTooLarge;
  }

  #layoutPixelsPerPoint({ layout }: PixelGrid): number {
    return layout.width / layout.pointSizes[this.pageNumber - 1].width;
  }

  #replace(changes: Partial<PageImages>): void {
    const old = this.#images;
    this.#images = { ...old, ...changes };
    this.notifyListeners();
    if (old.page !== this.#images.page) old.page?.close();
    if (old.tile !== this.#images.tile) old.tile?.image.close();
  }
}

/** Which part of a page lies in the view, from the page's top left. */
function visiblePart(page: PdfRectangle, view: PdfRectangle): PdfRectangle | undefined {
  const shown = page.intersection(view);
  if (!shown) return undefined;
  return new PdfRectangle(shown.x - page.x, shown.y - page.y, shown.width, shown.height);
}
