import { copyRemarks, findRemarks } from "../annotations/remarks.ts";
import { checkLimit } from "../compression/decoded-bytes.ts";
import { enclosingOperators } from "../content/content-balance.ts";
import { copyGroupVisibility } from "../document/layer-groups.ts";
import type { PdfDocument } from "../document/pdf-document.ts";
import { createAnnotationOverlay } from "../forms/annotation-overlay.ts";
import { turnBox } from "../geometry.ts";
import { PdfTemplate } from "../graphics/pdf-template.ts";
import { maxDecodedBytes } from "../limits.ts";
import {
  dereference,
  type IPdfPrimitive,
  PdfArray,
  PdfDictionary,
  PdfNull,
  PdfReferenceHolder,
  PdfStream,
} from "../primitives/index.ts";
import type { PdfPage } from "./pdf-page.ts";
import { operators } from "./pdf-page-layer-collection.ts";
import { PdfPageSettings, toDegrees } from "./pdf-page-settings.ts";

/** What a page looks like, apart from its annotations, as a form to draw elsewhere. */
export function createPageTemplate(page: PdfPage): PdfTemplate {
  const { displayedBox: box, document } = page.helper;
  const form = combinedContent(page);
  form.setName("Type", "XObject");
  form.setName("Subtype", "Form");
  form.addItems("BBox", PdfArray.fromRectangle(box));
  const { size, matrix } = turnBox(box, -toDegrees(page.rotation));
  form.setArray("Matrix", matrix.elements);
  form.setProperty("Resources", resourcesOf(page));
  return new PdfTemplate(size.width, size.height, form, document);
}

export interface PdfPageCopyOptions {
  /**
   * Makes annotations and form fields a part of the copy's content; otherwise they are left out. Notes and marks with a
   * text stay what they are, so that it can still be read.
   */
  readonly drawAnnotations?: boolean;
}

/**
 * Appends a page to a document that looks like `source` and has the same box, so that positions on the one hold on the
 * other. What the pages of a document share, their copies share too.
 */
export function copyPage(
  source: PdfPage,
  target: PdfDocument,
  { drawAnnotations = false }: PdfPageCopyOptions = {},
): PdfPage {
  const { displayedBox: box, document, dictionary } = source.helper;
  // Fields that were filled in get their new look when their document is saved.
  if (drawAnnotations)
    for (const prepare of document?.helper.catalog.beginSaveHooks ?? []) prepare();
  const copy = (value: IPdfPrimitive) =>
    document === target ? value : value.cloneObject(target.helper.crossTable);

  const settings = new PdfPageSettings(box.size, box.width > box.height ? "landscape" : "portrait");
  const page = target.pages.add(settings);
  const streams = finishedContent(source);
  const contents = streams.map((stream) => copy(new PdfReferenceHolder(stream)));
  const resources = resourcesOf(source);
  page.element.addItems("Resources", resources ? copy(resources) : new PdfDictionary());
  const remarks = drawAnnotations ? findRemarks(source) : [];
  const kept = new Set(remarks.map(({ element }) => element));
  const overlay =
    drawAnnotations && createAnnotationOverlay(source, (annotation) => !kept.has(annotation));
  if (overlay) {
    const form = dereference(copy(new PdfReferenceHolder(overlay)))!;
    const name = page.helper.resources.nameOf({ element: form });
    const [before, after] = enclosingOperators(streams);
    contents.unshift(operators(before));
    contents.push(operators(`${after}${name} Do`));
  }
  if (contents.length > 0) {
    page.element.addItems("Contents", contents.length === 1 ? contents[0] : new PdfArray(contents));
  }
  // How the page's colours mix, and the length of its units.
  for (const key of ["Group", "UserUnit"]) {
    const value = dictionary.get(key);
    if (value) page.element.addItems(key, copy(value));
  }
  if (box.x !== 0 || box.y !== 0) {
    for (const key of ["MediaBox", "CropBox"]) {
      page.element.addItems(key, PdfArray.fromRectangle(box));
    }
  }
  if (page.rotation !== source.rotation) {
    page.element.setNumber("Rotate", toDegrees(source.rotation));
  }
  copyRemarks(remarks, page);
  if (document && document !== target) copyGroupVisibility(document, target);
  return page;
}

/** The page's content as one stream. A single stream's data are taken over as they are coded. */
function combinedContent(page: PdfPage): PdfStream {
  const streams = finishedContent(page);
  const content = new PdfStream();
  if (streams.length !== 1) {
    const data = page.helper.combineContent(maxDecodedBytes);
    checkLimit(data.length, maxDecodedBytes);
    content.setData(data);
    return content;
  }
  const [stream] = streams;
  content.setData(stream.dataStream);
  content.compress = stream.compress;
  for (const key of ["Filter", "DecodeParms"]) content.setProperty(key, stream.get(key));
  return content;
}

/** The page's content streams. Those that can still be drawn on are brought to an end and taken as they stand. */
function finishedContent(page: PdfPage): PdfStream[] {
  return page.helper.contentStreams.map((stream) => {
    if (stream.beginSaveHooks.length === 0) return stream;
    for (const finish of stream.beginSaveHooks) finish();
    const finished = new PdfStream();
    finished.setData(stream.dataStream);
    return finished;
  });
}

/** The page's own resources or those of the nearest node above, which its pages go on sharing. */
function resourcesOf({ helper: { dictionary } }: PdfPage): IPdfPrimitive | undefined {
  const own = dictionary.get("Resources");
  if (own && !(dictionary.resolve("Resources") instanceof PdfNull)) return own;
  const inherited = dictionary.getValue("Resources");
  return inherited && new PdfReferenceHolder(inherited);
}
