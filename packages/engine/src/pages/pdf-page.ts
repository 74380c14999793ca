import { PdfAnnotationCollection } from "../annotations/pdf-annotation-collection.ts";
import type { PdfDocument } from "../document/pdf-document.ts";
import type { PdfSize } from "../geometry.ts";
import type { PdfGraphics } from "../graphics/pdf-graphics.ts";
import type { PdfTemplate } from "../graphics/pdf-template.ts";
import { type IPdfWrapper, PdfDictionary } from "../primitives/index.ts";
import { copyPage, createPageTemplate, type PdfPageCopyOptions } from "./page-copy.ts";
import { PdfPageHelper } from "./pdf-page-helper.ts";
import type { PdfPageLayer } from "./pdf-page-layer.ts";
import { PdfPageLayerCollection } from "./pdf-page-layer-collection.ts";
import type { PdfPageRotateAngle } from "./pdf-page-settings.ts";

export class PdfPage implements IPdfWrapper {
  /** @internal */
  readonly helper: PdfPageHelper;
  #layers: PdfPageLayerCollection | undefined;
  #defaultLayer: PdfPageLayer | undefined;
  #annotations: PdfAnnotationCollection | undefined;

  /** @internal A new page, or the page over a loaded file's dictionary. */
  constructor(document?: PdfDocument, loaded?: PdfDictionary) {
    const dictionary = loaded ?? new PdfDictionary();
    if (!loaded) dictionary.setName("Type", "Page");
    this.helper = new PdfPageHelper(dictionary, loaded !== undefined, document);
  }

  /** @internal */
  get element(): PdfDictionary {
    return this.helper.dictionary;
  }

  /** In points, before the page is turned by its rotation. */
  get size(): PdfSize {
    return this.helper.displayedBox.size;
  }

  /** How far the page is turned clockwise to be seen. */
  get rotation(): PdfPageRotateAngle {
    return this.helper.rotation;
  }

  /** The space for drawing: the page's size less its margins. */
  get clientSize(): PdfSize {
    return this.helper.drawingArea.size;
  }

  get layers(): PdfPageLayerCollection {
    this.#layers ??= new PdfPageLayerCollection(this);
    return this.#layers;
  }

  /** The layer that `graphics` draws on. */
  get defaultLayer(): PdfPageLayer {
    this.#defaultLayer ??= this.layers.add();
    return this.#defaultLayer;
  }

  /** Draws on top of the page: on a new one as it is seen, on one read from a file as it lies before its rotation. */
  get graphics(): PdfGraphics {
    return this.defaultLayer.graphics;
  }

  /** The links, marks, notes and shapes that lie on the page; form fields are found in the document's form. */
  get annotations(): PdfAnnotationCollection {
    this.#annotations ??= new PdfAnnotationCollection(this);
    return this.#annotations;
  }

  /** The page without its annotations, to be drawn in this or another document. */
  createTemplate(): PdfTemplate {
    return createPageTemplate(this);
  }

  /** Appends a new page to a document, a copy of this one, with its annotations drawn on it only if asked for. */
  copyTo(document: PdfDocument, options?: PdfPageCopyOptions): PdfPage {
    return copyPage(this, document, options);
  }
}
