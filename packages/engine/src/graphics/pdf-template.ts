// ISO 32000-2, 8.10: form XObjects.

import { copyGroupVisibility } from "../document/layer-groups.ts";
import type { PdfDocument } from "../document/pdf-document.ts";
import { PdfArgumentError } from "../errors.ts";
import { type PdfRectangle, PdfSize } from "../geometry.ts";
import { type IPdfWrapper, PdfArray, PdfStream } from "../primitives/index.ts";
import { PdfGraphics } from "./pdf-graphics.ts";
import { PdfResources } from "./pdf-resources.ts";

/** Content that is drawn as a unit, any number of times. */
export class PdfTemplate implements IPdfWrapper {
  /** @internal */
  readonly element: PdfStream;
  /** @internal Set to false before `graphics` is first used, it leaves drawing in the file's own coordinates. */
  hasTopLeftOrigin = true;
  readonly #isReadOnly: boolean;
  /** The document whose objects the content draws with, if it was read from one. */
  readonly #source: PdfDocument | undefined;
  #size: PdfSize;
  #graphics: PdfGraphics | undefined;

  constructor(width: number, height: number);
  /** @internal Over content that stands already; it can be drawn, not drawn on. */
  constructor(width: number, height: number, content: PdfStream, source?: PdfDocument);
  constructor(width: number, height: number, content?: PdfStream, source?: PdfDocument) {
    this.#size = new PdfSize(width, height);
    this.#isReadOnly = content !== undefined;
    this.#source = source;
    this.element = content ?? new PdfStream();
    if (!content) {
      this.element.addItems("BBox", new PdfArray([0, 0, width, height]));
      this.element.setName("Type", "XObject");
      this.element.setName("Subtype", "Form");
    }
  }

  /** @internal A template whose box stands where the rectangle does, in the file's own coordinates. */
  static fromRect(bounds: PdfRectangle): PdfTemplate {
    const template = new PdfTemplate(bounds.width, bounds.height);
    template.element.addItems("BBox", PdfArray.fromRectangle(bounds));
    return template;
  }

  /** @internal A template over a form that a file has. */
  static fromPdfStream(form: PdfStream): PdfTemplate {
    const box = form.getArray("BBox");
    if (!box) throw new PdfArgumentError("A form needs a /BBox.", { code: "damaged" });
    const { width, height } = box.toRectangle();
    return new PdfTemplate(width, height, form);
  }

  get size(): PdfSize {
    return this.#size;
  }

  /** The surface to draw on; a template made from what a file has gives none. */
  get graphics(): PdfGraphics | undefined {
    if (!this.#graphics && !this.#isReadOnly) {
      this.#graphics = new PdfGraphics({
        size: this.#size,
        content: this.element,
        resources: this.#addResources(),
      });
      if (this.hasTopLeftOrigin) this.#graphics.helper.initializeCoordinates();
    }
    return this.#graphics;
  }

  /** Empties the template, which may get another size. */
  reset({ width, height } = this.#size): void {
    if (this.#isReadOnly) throw new PdfArgumentError("What a file has can't be drawn anew.");
    this.#size = new PdfSize(width, height);
    this.element.addItems("BBox", new PdfArray([0, 0, width, height]));
    this.element.remove("Resources");
    this.#graphics?.helper.reset(this.#size, this.#addResources());
  }

  /**
   * @internal What to draw in a document: the content itself, or its one copy there when it is another's. On a template
   * it is a copy too, as that may be drawn anywhere.
   */
  contentFor(document: PdfDocument | undefined): IPdfWrapper {
    const source = this.#source;
    if (!source || document === source) return this;
    const element = (document ?? source).helper.crossTable.copyOf(this.element);
    if (document) copyGroupVisibility(source, document);
    return { element };
  }

  #addResources(): PdfResources {
    return this.element.addItems("Resources", new PdfResources());
  }
}
