import { enclosingOperators } from "../content/content-balance.ts";
import { PdfArgumentError } from "../errors.ts";
import { maxPageLayers } from "../limits.ts";
import {
  dereference,
  PdfArray,
  PdfDictionary,
  PdfReferenceHolder,
  PdfStream,
} from "../primitives/index.ts";
import type { PdfPage } from "./pdf-page.ts";
import { PdfPageLayer } from "./pdf-page-layer.ts";

/** The named layers that a page was loaded with, followed by those added since. */
export class PdfPageLayerCollection implements Iterable<PdfPageLayer> {
  readonly #page: PdfPage;
  readonly #layers: PdfPageLayer[];
  /** The page's content from the first addition on. */
  #contents: PdfArray | undefined;

  /** @internal */
  constructor(page: PdfPage) {
    this.#page = page;
    this.#layers = page.helper.isLoadedPage ? readLayers(page) : [];
  }

  get count(): number {
    return this.#layers.length;
  }

  at(index: number): PdfPageLayer {
    const layer = this.#layers[index];
    if (!layer) throw new PdfArgumentError("index out of range", { name: "index", value: index });
    return layer;
  }

  indexOf(layer: PdfPageLayer): number {
    return this.#layers.indexOf(layer);
  }

  /** Puts a new layer on top of the page. */
  add(): PdfPageLayer {
    const layer = new PdfPageLayer(this.#page);
    this.include(layer);
    this.#layers.push(layer);
    return layer;
  }

  /** @internal Makes the layer's stream a part of the page's content, unless it is one. */
  include({ element }: PdfPageLayer): void {
    this.#contents ??= this.#encloseContents();
    const { elements } = this.#contents;
    if (!elements.some((entry) => dereference(entry) === element)) {
      this.#contents.add(new PdfReferenceHolder(element));
    }
  }

  [Symbol.iterator](): Iterator<PdfPageLayer> {
    return this.#layers.values();
  }

  /** Whatever the present content does to the graphics state ends with it. */
  #encloseContents(): PdfArray {
    const { dictionary, contentStreams } = this.#page.helper;
    const present = contentStreams.map((stream) => new PdfReferenceHolder(stream));
    const [before, after] = enclosingOperators(contentStreams);
    return dictionary.addItems(
      "Contents",
      new PdfArray(present.length > 0 ? [operators(before), ...present, operators(after)] : []),
    );
  }
}

/** A content stream of a few operators, too short to be worth coding. */
export function operators(text: string): PdfReferenceHolder {
  const stream = new PdfStream();
  stream.write(text);
  stream.compress = false;
  return new PdfReferenceHolder(stream);
}

function readLayers(page: PdfPage): PdfPageLayer[] {
  const resources = page.helper.dictionary.getValue("Resources");
  const properties =
    resources instanceof PdfDictionary ? resources.getDictionary("Properties") : undefined;
  const layers = [];
  for (const [layerId, entry] of properties?.entries() ?? []) {
    if (layers.length === maxPageLayers) break;
    const group = dereference(entry);
    if (group instanceof PdfDictionary && group.getName("Type") === "OCG") {
      layers.push(PdfPageLayer.fromGroup(page, group, layerId));
    }
  }
  return layers;
}
