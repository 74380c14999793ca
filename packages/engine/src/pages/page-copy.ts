import type { PdfDocument } from "../document/pdf-document.ts";
import { PdfTemplate } from "../graphics/pdf-template.ts";
import {
  type IPdfPrimitive,
  PdfArray,
  PdfDictionary,
  PdfNull,
  PdfReferenceHolder,
  PdfStream,
} from "../primitives/index.ts";
import type { PdfPage } from "./pdf-page.ts";
import { copyGroupVisibility } from "./pdf-page-layer-group.ts";
import { PdfPageSettings, toDegrees } from "./pdf-page-settings.ts";

/** What a page looks like, apart from its annotations, as a form to draw elsewhere. */
export function createPageTemplate(page: PdfPage): PdfTemplate {
  const { displayedBox: box, document } = page.helper;
  const form = combinedContent(page);
  form.setName("Type", "XObject");
  form.setName("Subtype", "Form");
  form.addItems("BBox", PdfArray.fromRectangle(box));
  if (box.x !== 0 || box.y !== 0) {
    form.addItems("Matrix", new PdfArray([1, 0, 0, 1, -box.x, -box.y]));
  }
  form.setProperty("Resources", resourcesOf(page));
  return new PdfTemplate(box.width, box.height, form, document);
}

/**
 * Appends a page to a document that looks like `source`, apart from its annotations, and has the same box, so that
 * positions on the one hold on the other. What the pages of a document share, their copies share too.
 */
export function copyPage(source: PdfPage, target: PdfDocument): PdfPage {
  const { displayedBox: box, document, dictionary } = source.helper;
  const copy = (value: IPdfPrimitive) =>
    document === target ? value : value.cloneObject(target.helper.crossTable);

  const settings = new PdfPageSettings(box.size, box.width > box.height ? "landscape" : "portrait");
  const page = target.pages.add(settings);
  const contents = finishedContent(source).map((stream) => copy(new PdfReferenceHolder(stream)));
  if (contents.length > 0) {
    page.element.addItems("Contents", contents.length === 1 ? contents[0] : new PdfArray(contents));
  }
  const resources = resourcesOf(source);
  page.element.addItems("Resources", resources ? copy(resources) : new PdfDictionary());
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
  if (document && document !== target) copyGroupVisibility(document, target);
  return page;
}

/** The page's content as one stream. A single stream's data are taken over as they are coded. */
function combinedContent(page: PdfPage): PdfStream {
  const streams = finishedContent(page);
  const content = new PdfStream();
  if (streams.length !== 1) {
    content.setData(page.helper.combineContent());
    return content;
  }
  const [stream] = streams;
  content.setData(stream.dataStream);
  content.compress = stream.compress;
  for (const key of ["Filter", "DecodeParms"]) content.setProperty(key, stream.get(key));
  return content;
}

/** The page's content streams, those that are being drawn on brought to an end. */
function finishedContent(page: PdfPage): PdfStream[] {
  const streams = page.helper.contentStreams;
  for (const stream of streams) for (const finish of stream.beginSaveHooks) finish();
  return streams;
}

/** The page's own resources or those of the nearest node above, which its pages go on sharing. */
function resourcesOf({ helper: { dictionary } }: PdfPage): IPdfPrimitive | undefined {
  const own = dictionary.get("Resources");
  if (own && !(dictionary.resolve("Resources") instanceof PdfNull)) return own;
  const inherited = dictionary.getValue("Resources");
  return inherited && new PdfReferenceHolder(inherited);
}
