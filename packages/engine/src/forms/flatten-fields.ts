import { maxNesting } from "../limits.ts";
import type { PdfPage } from "../pages/pdf-page.ts";
import {
  dereference,
  type IPdfPrimitive,
  type PdfArray,
  type PdfDictionary,
} from "../primitives/index.ts";
import { createAnnotationOverlay, drawOverlay } from "./annotation-overlay.ts";
import { dictionariesIn } from "./field-tree.ts";
import type { PdfField } from "./pdf-field.ts";

/** Makes the fields a part of the content of all pages that show them, and takes them out of the form. */
export function flattenFields(
  fields: readonly PdfField[],
  form: PdfDictionary,
  pages: ReadonlySet<PdfPage>,
): void {
  const widgets = fields.flatMap((field) => field.widgets);
  // Widgets may name a field that doesn't list them.
  const unlisting = fields
    .flatMap((field) => field.nodes)
    .filter(({ dictionary }) => !dictionary.getArray("Kids"));
  const gone = new Set<IPdfPrimitive>(
    [...widgets, ...unlisting].map(({ dictionary }) => dictionary),
  );
  for (const page of pages) {
    const overlay = createAnnotationOverlay(page, (annotation) => gone.has(annotation));
    if (overlay) drawOverlay(overlay, page, page.layers.add().graphics);
  }
  // Only now, as pages may share their list of annotations.
  const lists = new Set(Array.from(pages, (page) => page.element.getArray("Annots")));
  for (const list of lists) removeFrom(list, gone);
  removeEmptyNodes(form.getArray("Fields"), gone, new Set());
  removeFrom(form.getArray("CO"), gone);
}

/** Nodes that held nothing else go with their widgets. */
function removeEmptyNodes(
  nodes: PdfArray | undefined,
  gone: Set<IPdfPrimitive>,
  visited: Set<IPdfPrimitive>,
  depth = 0,
): void {
  for (const node of depth < maxNesting ? dictionariesIn(nodes) : []) {
    const kids = node.getArray("Kids");
    if (visited.has(node) || dictionariesIn(kids).length === 0) continue;
    visited.add(node);
    removeEmptyNodes(kids, gone, visited, depth + 1);
    if (dictionariesIn(kids).length === 0) gone.add(node);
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
