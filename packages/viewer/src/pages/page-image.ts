/** A bitmap and the element that shows it. Whoever owns it closes it. */
export class PageImage {
  readonly width: number;
  readonly height: number;
  readonly #bitmap: ImageBitmap;
  #canvas: HTMLCanvasElement | undefined;

  constructor(bitmap: ImageBitmap) {
    this.width = bitmap.width;
    this.height = bitmap.height;
    this.#bitmap = bitmap;
  }

  /** The bitmap moves into it at the first use, without a copy. */
  get element(): HTMLCanvasElement {
    if (!this.#canvas) {
      this.#canvas = document.createElement("canvas");
      this.#canvas.width = this.width;
      this.#canvas.height = this.height;
      this.#canvas.getContext("bitmaprenderer")!.transferFromImageBitmap(this.#bitmap);
    }
    return this.#canvas;
  }

  close(): void {
    this.#bitmap.close();
    // Otherwise the pixels would live as long as their canvas, until it is collected.
    if (this.#canvas) this.#canvas.width = this.#canvas.height = 0;
  }
}
