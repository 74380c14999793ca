import { PdfArgumentError } from "../errors.ts";
import type { PdfRectangle } from "../geometry.ts";
import type { PdfPage } from "../pages/pdf-page.ts";
import {
  dereference,
  type IPdfPrimitive,
  PdfArray,
  PdfDictionary,
  PdfReferenceHolder,
} from "../primitives/index.ts";
import { isShown } from "./annotation-flags.ts";
import { createAnnotation } from "./create-annotation.ts";
import type { PdfAnnotation } from "./pdf-annotation.ts";
import { findLook } from "./pdf-appearance.ts";

/** What lets the page be seen, or belongs to what people fill in and read. */
const seeThrough = /^(widget|link|popup|text|highlight|underline|squiggly|strikeout)$/i;

/**
 * The links, marks, notes and shapes on a page, in the order in which they are painted. Form fields belong to the
 * document's form. Other kinds in a file, such as stamps, lie on the page without being listed.
 */
export class PdfAnnotationCollection implements Iterable<PdfAnnotation> {
  readonly #page: PdfPage;
  readonly #list: PdfAnnotation[] = [];
  /** The objects in the page's /Annots. */
  #lying: (IPdfPrimitive | undefined)[] = [];
  /** What the file has as answers to an annotation. */
  readonly #answers = new Map<PdfDictionary, PdfDictionary[]>();

  /** @internal */
  constructor(page: PdfPage) {
    this.#page = page;
    for (const element of page.helper.annotations) {
      const annotation = createAnnotation({ element, page });
      if (annotation) this.#list.push(annotation);
      const answered = element.getDictionary("IRT");
      const answers = answered && this.#answers.get(answered);
      if (answers) answers.push(element);
      else if (answered) this.#answers.set(answered, [element]);
    }
  }

  /** Where stamps, texts, shapes and the like lie, which may hide what is drawn on the page. */
  get covers(): PdfRectangle[] {
    return [...this.#page.helper.annotations].flatMap((element) => {
      const place = element.getRectangle("Rect");
      const isCover = !seeThrough.test(element.getName("Subtype") ?? "");
      if (!place || !isCover || !isShown(element) || !findLook(element, "N")) return [];
      return this.#page.helper.fromNative.transformBounds(place);
    });
  }

  get count(): number {
    return this.#list.length;
  }

  at(index: number): PdfAnnotation {
    const annotation = this.#list[index];
    if (annotation) return annotation;
    throw new PdfArgumentError(`${index}, Index is out of range.`, { name: "index", value: index });
  }

  [Symbol.iterator](): Iterator<PdfAnnotation> {
    return this.#list.values();
  }

  contains(annotation: PdfAnnotation): boolean {
    return this.#list.includes(annotation);
  }

  /**
   * An annotation's place among all that lies on the page, listed here or not; -1 when it doesn't lie there. Whoever reads
   * the same file finds it at the same place.
   */
  placeOf(annotation: PdfAnnotation): number {
    return this.#find(annotation.element);
  }

  atPlace(place: number): PdfAnnotation | undefined {
    const element = this.#everything[place];
    return this.#list.find((annotation) => annotation.element === element);
  }

  /**
   * Puts an annotation on top of the others and returns its index. What lies on another page stays there, and a copy is
   * added that is as far from the top left.
   */
  add(annotation: PdfAnnotation): number {
    const present = this.#list.indexOf(annotation);
    if (present >= 0) return present;
    const isElsewhere = annotation.page !== undefined && annotation.page !== this.#page;
    const added = isElsewhere ? this.#copy(annotation) : annotation;
    if (added.page !== this.#page) added.moveTo(this.#page);
    this.#include(added.element);
    const popup = findPopup(added.element);
    if (popup) this.#include(popup);
    return this.#list.push(added) - 1;
  }

  /** The places of the notes that answer an annotation, and of those that answer these: they go with it. */
  placesOfAnswers({ element }: PdfAnnotation): number[] {
    return this.withAnswers(element)
      .slice(1)
      .map((answer) => this.#find(answer));
  }

  /** Takes an annotation off the page, with the notes that answer it and the windows that show their texts. */
  remove(annotation: PdfAnnotation): void {
    const index = this.#list.indexOf(annotation);
    if (index < 0) {
      throw new PdfArgumentError("The annotation is not on this page.", { name: "annotation" });
    }
    this.#list.splice(index, 1);
    for (const element of this.withAnswers(annotation.element)) {
      this.#exclude(element);
      const popup = findPopup(element);
      if (popup) this.#exclude(popup);
      // A mark that answers is seen by itself.
      for (const answer of this.#answersTo(element)) if (!isNote(answer)) answer.remove("IRT");
    }
  }

  /** Forms take their fields away from the page as well. */
  get #everything(): readonly (IPdfPrimitive | undefined)[] {
    const elements = this.#page.element.getArray("Annots")?.elements ?? [];
    if (elements.length !== this.#lying.length) this.#lying = elements.map(dereference);
    return this.#lying;
  }

  #answersTo(element: PdfDictionary): readonly PdfDictionary[] {
    return this.#answers.get(element) ?? [];
  }

  /** @internal An annotation and the notes that answer it, or each other. */
  withAnswers(element: PdfDictionary): PdfDictionary[] {
    const found = new Set([element]);
    for (const each of found) {
      for (const answer of this.#answersTo(each)) if (isNote(answer)) found.add(answer);
    }
    return [...found];
  }

  #find(element: PdfDictionary): number {
    return this.#everything.indexOf(element);
  }

  #include(element: PdfDictionary): void {
    if (this.#find(element) >= 0) return;
    this.#ownArray().add(new PdfReferenceHolder(element));
    this.#lying.push(element);
  }

  #exclude(element: PdfDictionary): void {
    // Some files list an annotation more than once.
    for (let place = this.#find(element); place >= 0; place = this.#find(element)) {
      this.#ownArray().removeAt(place);
      this.#lying.splice(place, 1);
    }
  }

  /** An array of the page's own: in some files several pages share one. */
  #ownArray(): PdfArray {
    const { element } = this.#page;
    const present = element.get("Annots");
    if (present instanceof PdfArray) return present;
    return element.addItems("Annots", new PdfArray(element.getArray("Annots")?.elements));
  }

  #copy(annotation: PdfAnnotation): PdfAnnotation {
    // What was changed gets its new look when it is saved.
    for (const prepare of annotation.element.beginSaveHooks) prepare();
    const { document } = this.#page.helper;
    const source = annotation.page?.helper.document;
    const original =
      document && document !== source
        ? document.helper.crossTable.copyOf(annotation.element)
        : annotation.element;
    const element = new PdfDictionary(original as PdfDictionary);
    // The window shows the text of the original, and what it may answer stays behind.
    for (const key of ["Popup", "IRT"]) element.remove(key);
    return createAnnotation({ element, page: annotation.page })!;
  }
}

const isNote = (annotation: PdfDictionary) => annotation.getName("Subtype") === "Text";

function findPopup(element: PdfDictionary): PdfDictionary | undefined {
  const popup = element.getDictionary("Popup");
  return popup?.getName("Subtype") === "Popup" ? popup : undefined;
}
