import { createAnnotationOverlay } from "../annotations/annotation-overlay.ts";
import { PdfPoint } from "../geometry.ts";
import { PdfTemplate } from "../graphics/pdf-template.ts";
import type { PdfPage } from "../pages/pdf-page.ts";
import {
  dereference,
  type IPdfPrimitive,
  type PdfArray,
  type PdfDictionary,
} from "../primitives/index.ts";
import { dictionariesIn } from "./field-tree.ts";
import type { PdfField } from "./pdf-field.ts";

/** Makes the fields a part of their pages' content and takes them out of the form. */
export function flattenFields(fields: readonly PdfField[], form: PdfDictionary): void {
  const gone = new Set<IPdfPrimitive>();
  const pages = new Set<PdfPage>();
  for (const { dictionary, page } of fields.flatMap(({ widgets }) => widgets)) {
    gone.add(dictionary);
    if (page) pages.add(page);
  }
  for (const page of pages) {
    const overlay = createAnnotationOverlay(page, (annotation) => gone.has(annotation));
    if (overlay) {
      const { x, y } = page.helper.displayedBox;
      const { graphics } = page.layers.add();
      graphics.drawPdfTemplate(PdfTemplate.fromPdfStream(overlay), new PdfPoint(-x, y));
    }
    removeFrom(page.element.getArray("Annots"), gone);
  }
  removeEmptyNodes(form.getArray("Fields"), gone, new Set());
  removeFrom(form.getArray("CO"), gone);
}

/** Nodes that held nothing else go with their widgets. */
function removeEmptyNodes(
  nodes: PdfArray | undefined,
  gone: Set<IPdfPrimitive>,
  visited: Set<IPdfPrimitive>,
): void {
  for (const node of dictionariesIn(nodes)) {
    const kids = node.getArray("Kids");
    if (!kids || visited.has(node)) continue;
    visited.add(node);
    const { count } = kids;
    removeEmptyNodes(kids, gone, visited);
    if (kids.count === 0 && count > 0) gone.add(node);
  }
  removeFrom(nodes, gone);
}

function removeFrom(array: PdfArray | undefined, gone: ReadonlySet<IPdfPrimitive>): void {
  const isGone = (entry: IPdfPrimitive) => gone.has(dereference(entry) ?? entry);
  if (!array?.elements.some(isGone)) return;
  const kept = array.elements.filter((entry) => !isGone(entry));
  array.clear();
  for (const entry of kept) array.add(entry);
}
