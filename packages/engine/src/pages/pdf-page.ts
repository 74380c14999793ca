import type { PdfDocument } from "../document/pdf-document.ts";
import type { PdfSize } from "../geometry.ts";
import { type IPdfWrapper, PdfDictionary } from "../primitives/index.ts";
import { PdfPageHelper } from "./pdf-page-helper.ts";
import type { PdfPageRotateAngle } from "./pdf-page-settings.ts";

export class PdfPage implements IPdfWrapper {
  /** @internal */
  readonly helper: PdfPageHelper;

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

  get rotation(): PdfPageRotateAngle {
    return this.helper.rotation;
  }

  /** The space for drawing: the page's size less its margins. */
  get clientSize(): PdfSize {
    return this.helper.isLoadedPage ? this.size : this.helper.section!.actualBounds.size;
  }
}
