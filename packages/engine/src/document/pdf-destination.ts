// ISO 32000-2, 12.3.2: destinations.

import { PdfPoint, PdfRectangle } from "../geometry.ts";
import type { PdfPage } from "../pages/pdf-page.ts";
import {
  type IPdfWrapper,
  PdfArray,
  PdfName,
  PdfNumber,
  PdfReferenceHolder,
} from "../primitives/index.ts";

/** What is shown: a point of the page, all of it, a rectangle, or its width from a height on. */
export type PdfDestinationMode = "location" | "fitToPage" | "fitR" | "fitH";

/** A place in a document to go to. */
export class PdfDestination implements IPdfWrapper {
  readonly element = new PdfArray();
  #page: PdfPage;
  #location: PdfPoint;
  #mode: PdfDestinationMode = "location";
  #zoom = 0;
  /** The rectangle that is shown, counted like the location. */
  #bounds = new PdfRectangle(0, 0, 0, 0);

  constructor(page: PdfPage, location = new PdfPoint(0, 0)) {
    this.#page = page;
    this.#location = location;
    this.#initializePrimitive();
  }

  /** @internal */
  static fromBounds(page: PdfPage, bounds: PdfRectangle): PdfDestination {
    const destination = new PdfDestination(page, bounds.location);
    destination.#bounds = bounds;
    destination.mode = "fitR";
    return destination;
  }

  get page(): PdfPage {
    return this.#page;
  }

  set page(value: PdfPage) {
    this.#page = value;
    this.#initializePrimitive();
  }

  /** Counted from the top left, y growing down. */
  get location(): PdfPoint {
    return this.#location;
  }

  set location(value: PdfPoint) {
    this.#location = value;
    this.#initializePrimitive();
  }

  /** The rectangle to be seen; in other modes than "fitR" no more than the location. */
  get bounds(): PdfRectangle {
    const { x, y } = this.#location;
    return this.#mode === "fitR" ? this.#bounds : new PdfRectangle(x, y, 0, 0);
  }

  get mode(): PdfDestinationMode {
    return this.#mode;
  }

  set mode(value: PdfDestinationMode) {
    this.#mode = value;
    this.#initializePrimitive();
  }

  /** 0 leaves the zoom as it is. */
  get zoom(): number {
    return this.#zoom;
  }

  set zoom(value: number) {
    this.#zoom = value;
    this.#initializePrimitive();
  }

  #initializePrimitive(): void {
    const { toNative } = this.#page.helper;
    const { x, y } = toNative.transform(this.#location);
    const shown = toNative.transformBounds(this.#bounds);
    this.element.clear();
    this.element.add(new PdfReferenceHolder(this.#page));
    const views: Record<PdfDestinationMode, [name: string, ...numbers: number[]]> = {
      location: ["XYZ", x, y, this.#zoom],
      fitToPage: ["Fit"],
      fitR: ["FitR", shown.x, shown.y, shown.right, shown.maxY],
      fitH: ["FitH", y],
    };
    const [name, ...numbers] = views[this.#mode];
    this.element.add(new PdfName(name));
    for (const number of numbers) this.element.add(new PdfNumber(number));
  }
}
