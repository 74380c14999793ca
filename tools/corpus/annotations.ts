import {
  type PdfAnnotation,
  PdfColor,
  PdfDocument,
  PdfPopupAnnotation,
  PdfRectangle,
  PdfTextMarkupAnnotation,
} from "@paperlon/engine";
import { difference, type Picture, RenderedFile } from "../testing/renderer.ts";
import { type Check, checkFile, newFindings } from "./checker.ts";

/**
 * Reads all that lies on the pages, which must not change what is saved. Then it puts a mark and a note on the first
 * page, takes them off again in the saved file, and looks for traces of them.
 */
export async function findAnnotationFault(
  source: Uint8Array,
  check: Check,
): Promise<string | undefined> {
  const document = new PdfDocument({ inputBytes: source });
  if (document.pages.count === 0) return undefined;
  for (const page of document.pages) for (const annotation of page.annotations) read(annotation);
  const untouched = new PdfDocument({ inputBytes: source }).saveSync();
  if (Buffer.compare(document.saveSync(), untouched) !== 0) return "reading them changes the file";

  const marked = addMarks(document);
  const reopened = new PdfDocument({ inputBytes: marked });
  const { annotations } = reopened.pages.at(0);
  for (const annotation of [...annotations].slice(-2)) annotations.remove(annotation);
  const cleaned = reopened.saveSync();
  for (const file of [marked, cleaned]) {
    const findings = newFindings(check, await checkFile(file), true);
    if (findings.length > 0) return `the checker says: ${findings.join("; ")}`;
  }

  // The first picture of a page may be finer or coarser than later ones, so it is that of the marked page.
  const begin = performance.now();
  const between = renderFirstPage(marked);
  if (performance.now() - begin > slow) return undefined;
  const [before, after] = [source, cleaned].map(renderFirstPage);
  if (!before) return undefined;
  if (!between || !after) return "the renderer can't show the marked page";
  if (difference(before, between) === 0) return "a mark and a note can't be seen";
  return difference(before, after) === 0 ? undefined : "removed marks leave a trace";
}

/** In milliseconds: a page that takes the renderer longer is not worth three pictures. */
const slow = 3000;

/** Asks for everything that an annotation can tell. */
function read(annotation: PdfAnnotation): void {
  for (let kind = annotation; kind !== Object.prototype; kind = Object.getPrototypeOf(kind)) {
    for (const name of Object.getOwnPropertyNames(kind)) Reflect.get(annotation, name);
  }
}

function addMarks(document: PdfDocument): Uint8Array {
  const { annotations, size } = document.pages.at(0);
  const place = new PdfRectangle(size.width / 4, size.height / 4, size.width / 2, size.height / 8);
  const mark = new PdfTextMarkupAnnotation({ bounds: place, color: new PdfColor(255, 235, 59) });
  const { x, bottom } = place;
  const note = new PdfPopupAnnotation({
    bounds: new PdfRectangle(x, bottom, 18, 20),
    text: "Note",
  });
  for (const annotation of [mark, note]) {
    annotation.setAppearance = true;
    annotation.annotationFlags = ["print"];
    annotations.add(annotation);
  }
  return document.saveSync();
}

const longestSide = 500;

function renderFirstPage(file: Uint8Array): Picture | undefined {
  let rendered: RenderedFile | undefined;
  try {
    rendered = new RenderedFile(file);
    return rendered.render(0, longestSide / Math.max(...rendered.pageSize(0)), true, false);
  } catch {
    return undefined;
  } finally {
    rendered?.close();
  }
}
