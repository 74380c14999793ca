// ISO 32000-2, 7.7.3 and 14.11.2: page objects and their boundaries.

import { ByteBuffer } from "../bytes.ts";
import type { PdfDocument } from "../document/pdf-document.ts";
import { PdfArgumentError } from "../errors.ts";
import { PdfPoint, PdfRectangle, PdfTransformationMatrix, turnBox } from "../geometry.ts";
import { PdfResources } from "../graphics/pdf-resources.ts";
import { maxContentStreams } from "../limits.ts";
import {
  dereference,
  PdfArray,
  PdfDictionary,
  PdfNumber,
  PdfReferenceHolder,
  PdfStream,
} from "../primitives/index.ts";
import { fromDegrees, type PdfPageRotateAngle, toDegrees } from "./pdf-page-settings.ts";
import type { PdfSection } from "./pdf-section.ts";

/** What renderers assume of a page that names no size. */
const defaultBox = new PdfRectangle(0, 0, 612, 792);

/** What the rest of the engine needs of a page beyond its public face. */
export class PdfPageHelper {
  readonly dictionary: PdfDictionary;
  /** Whether the page was read from a file. */
  readonly isLoadedPage: boolean;
  /** A new page's section. */
  section: PdfSection | undefined;
  readonly #document: PdfDocument | undefined;
  #resources: PdfResources | undefined;

  constructor(dictionary: PdfDictionary, isLoadedPage: boolean, document?: PdfDocument) {
    this.dictionary = dictionary;
    this.isLoadedPage = isLoadedPage;
    this.#document = document;
  }

  get document(): PdfDocument | undefined {
    return this.#document ?? this.section?.parent?.document;
  }

  assignSection(section: PdfSection): void {
    this.section = section;
    this.dictionary.addItems("Parent", new PdfReferenceHolder(section));
  }

  /** In the file's own coordinates, y growing up, as the page or the nearest node above has it. */
  get mediaBox(): PdfRectangle | undefined {
    return this.#readBox("MediaBox");
  }

  get cropBox(): PdfRectangle | undefined {
    return this.#readBox("CropBox");
  }

  /** The part of the page that is seen, in the file's own coordinates. */
  get displayedBox(): PdfRectangle {
    if (!this.isLoadedPage && this.section && !this.dictionary.containsKey("MediaBox")) {
      const { width, height } = this.section.pageSettings;
      return new PdfRectangle(0, 0, width, height);
    }
    const media = this.mediaBox ?? defaultBox;
    const crop = this.cropBox;
    return crop?.intersection(media) ?? media;
  }

  /** Where to draw, on the page as it is seen: all of a loaded page, and what a new page's margins leave. */
  get drawingArea(): PdfRectangle {
    const box = this.displayedBox;
    if (this.isLoadedPage || !this.section) return new PdfRectangle(0, 0, box.width, box.height);
    const { left, top, right, bottom } = this.section.pageSettings.margins;
    const { width, height } = turnBox(box, toDegrees(this.rotation)).size;
    return new PdfRectangle(left, top, width - left - right, height - top - bottom);
  }

  /** From positions that count from the top left of the drawing area, y growing down, to the file's own. */
  get toNative(): PdfTransformationMatrix {
    const { x, y } = this.#origin;
    return new PdfTransformationMatrix(1, 0, 0, -1, x, y);
  }

  /** The way back. */
  get fromNative(): PdfTransformationMatrix {
    const { x, y } = this.#origin;
    return new PdfTransformationMatrix(1, 0, 0, -1, -x, y);
  }

  get #origin(): PdfPoint {
    const { x, maxY } = this.displayedBox;
    const { x: left, y: top } = this.drawingArea;
    return new PdfPoint(x + left, maxY - top);
  }

  get rotation(): PdfPageRotateAngle {
    if (this.section && !this.dictionary.containsKey("Rotate")) {
      return this.section.pageSettings.rotate;
    }
    const value = this.dictionary.getValue("Rotate");
    return fromDegrees(value instanceof PdfNumber ? value.value : 0);
  }

  /** What new content draws with: the page's own from the first request on, with all that it inherited. */
  get resources(): PdfResources {
    if (!this.#resources) {
      const present = this.dictionary.getValue("Resources");
      const source = present instanceof PdfDictionary ? present : undefined;
      if (source) this.document?.helper.noteResources(source);
      this.#resources = new PdfResources(source);
      this.dictionary.addItems("Resources", this.#resources);
    }
    return this.#resources;
  }

  /** The page's content streams in order. */
  get contentStreams(): PdfStream[] {
    const contents = this.dictionary.resolve("Contents");
    const entries = contents instanceof PdfArray ? contents.elements : [contents];
    if (entries.length > maxContentStreams) {
      throw new PdfArgumentError("The page has too many streams.", { code: "damaged" });
    }
    return entries.map(dereference).filter((entry) => entry instanceof PdfStream);
  }

  /** What lies on the page, each thing once. */
  get annotations(): Set<PdfDictionary> {
    const elements = this.dictionary.getArray("Annots")?.elements.map(dereference) ?? [];
    const annotations = new Set(elements.filter((element) => element instanceof PdfDictionary));
    this.document?.helper.entryBudget.admit(this.dictionary, [...annotations]);
    return annotations;
  }

  /** All content streams decoded, each followed by a line end. What goes beyond `maxBytes` is left out. */
  combineContent(maxBytes: number): Uint8Array {
    const buffer = new ByteBuffer();
    for (const stream of this.contentStreams) {
      if (buffer.length > maxBytes) break;
      buffer.append(stream.getReadableData().subarray(0, maxBytes + 1 - buffer.length));
      buffer.appendLatin1("\r\n");
    }
    return buffer.view;
  }

  #readBox(key: string): PdfRectangle | undefined {
    const value = this.dictionary.getValue(key);
    if (!(value instanceof PdfArray) || value.toNumbers(4)?.length !== 4) return undefined;
    const box = value.toRectangle();
    return box.width > 0 && box.height > 0 ? box : undefined;
  }
}
