/** Each takes 64 KB. */
const maxPreviews = 200;

/** Small pictures of the pages that were painted last, to be seen at once when a page comes back. */
export class PagePreviews {
  readonly #bitmaps = new Map<number, ImageBitmap>();

  get(pageNumber: number): ImageBitmap | undefined {
    return this.#bitmaps.get(pageNumber);
  }

  /** A bitmap that makes room may still be on the screen, so it is left to the garbage collector. */
  keep(pageNumber: number, bitmap: ImageBitmap): void {
    this.#bitmaps.delete(pageNumber);
    this.#bitmaps.set(pageNumber, bitmap);
    if (this.#bitmaps.size > maxPreviews) {
      this.#bitmaps.delete(this.#bitmaps.keys().next().value!);
    }
  }
}
