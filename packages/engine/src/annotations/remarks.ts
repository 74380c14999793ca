/*
 * Selects a page's remarks and re-creates them on another page. The selection joins the page's
 * annotation list with answers looked up among the raw dictionaries, then keeps members of a
 * discussion and shown notes or text markups that have a text. Copying adds the whole list first
 * and links answers afterwards. Both halves recognise a remark by its source dictionary, not by
 * its wrapper object.
 */
import type { PdfPage } from "../pages/pdf-page.ts";
import { type PdfDictionary, PdfReferenceHolder } from "../primitives/index.ts";
import { isShown } from "./annotation-flags.ts";
import type { PdfAnnotation } from "./pdf-annotation.ts";
import { PdfPopupAnnotation } from "./pdf-popup-annotation.ts";
import { PdfTextMarkupAnnotation } from "./pdf-text-markup-annotation.ts";

/** The notes and marks with a text, and those that were answered, with their answers. */
export function findRemarks(page: PdfPage): PdfAnnotation[] {
  const { annotations, helper } = page;
  const answers = [...helper.annotations]
    .filter(isAnswer)
    .map((element) => new PdfPopupAnnotation({ element, page }));
  // Answers are often hidden by themselves: they are read with what they answer.
  const discussions = [...annotations]
    .filter(canBeKept)
    .map(({ element }) => annotations.withAnswers(element))
    .filter(({ length }) => length > 1);
  // Holds dictionaries, so an answer wrapped anew above still matches although its wrapper is a
  // different object.
  const discussed = new Set(discussions.flat());
  return [...annotations, ...answers].filter(
    (remark) => discussed.has(remark.element) || (remark.text !== "" && canBeKept(remark)),
  );
}

function canBeKept(annotation: PdfAnnotation): boolean {
  const isKind =
    annotation instanceof PdfPopupAnnotation || annotation instanceof PdfTextMarkupAnnotation;
  return isKind && isShown(annotation.element);
}

function isAnswer(annotation: PdfDictionary): boolean {
  const isNote = annotation.getName("Subtype") === "Text";
  return isNote && annotation.containsKey("IRT") && annotation.getRectangle("Rect") !== undefined;
}

/** Puts them on another page, each answer with what it answers. */
export function copyRemarks(remarks: readonly PdfAnnotation[], page: PdfPage): void {
  const copies = new Map<PdfDictionary | undefined, PdfAnnotation>();
  for (const remark of remarks) {
    copies.set(remark.element, page.annotations.at(page.annotations.add(remark)));
  }
  // A second pass, because an answer may stand in the list before the remark it answers, and the
  // link needs both copies.
  for (const { element } of remarks) {
    const copy = copies.get(element)!;
    const answered = copies.get(element.getDictionary("IRT"));
    if (answered) copy.element.addItems("IRT", new PdfReferenceHolder(answered));
    // A note that answers a copied remark gets no appearance made for it.
    const hasIcon = !(answered && copy instanceof PdfPopupAnnotation);
    if (hasIcon && !copy.element.containsKey("AP")) copy.setAppearance = true;
  }
}
