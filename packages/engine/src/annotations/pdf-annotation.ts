// ISO 32000-2, 12.5.2: annotation dictionaries.

import { PdfArgumentError } from "../errors.ts";
import { PdfRectangle, PdfTransformationMatrix } from "../geometry.ts";
import { PdfColor } from "../graphics/pdf-color.ts";
import { TextFonts } from "../lettering/text-fonts.ts";
import type { PdfPage } from "../pages/pdf-page.ts";
import {
  type IPdfWrapper,
  PdfArray,
  PdfDictionary,
  PdfReferenceHolder,
} from "../primitives/index.ts";
import { readColor, readOpacity, transformPlace } from "./annotation-entries.ts";
import { type PdfAnnotationFlags, readFlags, writeFlags } from "./annotation-flags.ts";
import { paintAnnotation } from "./painting/paint-annotation.ts";
import { PdfAnnotationBorder } from "./pdf-annotation-border.ts";
import { PdfAppearance } from "./pdf-appearance.ts";

/** Where an annotation stands before it has a page: as on one whose top left is the origin of the file's coordinates. */
const noPage = new PdfTransformationMatrix(1, 0, 0, -1, 0, 0);

/** An annotation's dictionary, and the page that has it. */
export interface AnnotationSource {
  readonly element: PdfDictionary;
  readonly page?: PdfPage;
}

/**
 * Something that lies on a page. Everything is read from its dictionary on demand and written there at once, so that
 * what nobody changes stays as the file has it.
 */
export abstract class PdfAnnotation implements IPdfWrapper {
  /** @internal */
  readonly element: PdfDictionary;
  #page: PdfPage | undefined;
  #setAppearance = false;
  #isLookOutdated = false;

  /** @internal */
  constructor({ element, page }: AnnotationSource) {
    this.element = element;
    this.#page = page;
    element.beginSaveHooks.push(() => this.#renewLook());
  }

  /** The page that the annotation was read from or added to. */
  get page(): PdfPage | undefined {
    return this.#page;
  }

  /**
   * In points, counted from the top left of the unturned page, on a new one inside of its margins. All that is drawn
   * moves and stretches with it.
   */
  get bounds(): PdfRectangle {
    const bounds = this.element.getRectangle("Rect");
    return bounds ? this.fromNative.transformBounds(bounds) : new PdfRectangle(0, 0, 0, 0);
  }

  set bounds(value: PdfRectangle) {
    const present = this.bounds;
    if (value.equals(present)) return;
    if (this.#page && value.equals(new PdfRectangle(0, 0, 0, 0))) {
      throw new PdfArgumentError("rectangle", { name: "bounds", value });
    }
    const scaleX = present.width > 0 ? value.width / present.width : 1;
    const scaleY = present.height > 0 ? value.height / present.height : 1;
    const change = PdfTransformationMatrix.placing(
      value.x - present.x * scaleX,
      value.y - present.y * scaleY,
      scaleX,
      scaleY,
    );
    transformPlace(this.element, this.fromNative.multiply(change).multiply(this.toNative));
    this.element.addItems("Rect", PdfArray.fromRectangle(this.toNative.transformBounds(value)));
  }

  /** What a note says, or a description of anything else. */
  get text(): string {
    return this.#getText("Contents");
  }

  set text(value: string) {
    if (value === this.text) return;
    this.element.setString("Contents", value);
    // Formatted text that would go on saying the old one.
    this.element.remove("RC");
  }

  get author(): string {
    return this.#getText("Author", "T");
  }

  set author(value: string) {
    this.#setText(value, "Author", "T");
  }

  get subject(): string {
    return this.#getText("Subject", "Subj");
  }

  set subject(value: string) {
    this.#setText(value, "Subject", "Subj");
  }

  /** From 0, clear, to 1, opaque. */
  get opacity(): number {
    return readOpacity(this.element);
  }

  set opacity(value: number) {
    if (!(value >= 0 && value <= 1)) {
      throw new PdfArgumentError("Valid value should be between 0 to 1.", {
        name: "opacity",
        value,
      });
    }
    if (value === this.opacity) return;
    this.element.setNumber("CA", value);
    this.lookChanged();
  }

  /** The colour of lines, marks and notes; an empty one where the file names none. */
  get color(): PdfColor {
    return this.getColor("C");
  }

  set color(value: PdfColor) {
    this.setColor("C", value);
  }

  get border(): PdfAnnotationBorder {
    return new PdfAnnotationBorder(this.element, () => this.lookChanged());
  }

  get annotationFlags(): readonly PdfAnnotationFlags[] {
    return readFlags(this.element);
  }

  set annotationFlags(value: readonly PdfAnnotationFlags[]) {
    writeFlags(this.element, value);
  }

  /** What a file has to show the annotation with. A look that is set stays until the colour or the like is changed. */
  get appearance(): PdfAppearance {
    return new PdfAppearance(this.element, () => {
      this.#isLookOutdated = false;
    });
  }

  /**
   * Whether saving draws the annotation for viewers that don't do it themselves; false unless set. One that has an
   * appearance already gets a new one whenever its colour or the like was changed.
   */
  get setAppearance(): boolean {
    return this.#setAppearance;
  }

  set setAppearance(value: boolean) {
    if (value && !this.#setAppearance) this.lookChanged();
    this.#setAppearance = value;
  }

  /** @internal Puts the annotation on a page, as far from its top left as it was. */
  moveTo(page: PdfPage): void {
    const move = this.fromNative.multiply(page.helper.toNative);
    if (move.e !== 0 || move.f !== 0) transformPlace(this.element, move);
    this.#page = page;
    this.element.addItems("P", new PdfReferenceHolder(page));
  }

  protected get toNative(): PdfTransformationMatrix {
    return this.#page?.helper.toNative ?? noPage;
  }

  protected get fromNative(): PdfTransformationMatrix {
    return this.#page?.helper.fromNative ?? noPage;
  }

  protected getColor(key: string): PdfColor {
    return readColor(this.element, key) ?? PdfColor.empty();
  }

  protected setColor(key: string, value: PdfColor): void {
    if (value.equals(this.getColor(key))) return;
    this.element.setProperty(key, value.isEmpty ? undefined : value.toArray());
    this.lookChanged();
  }

  protected lookChanged(): void {
    this.#isLookOutdated = true;
    this.element.modify();
  }

  #renewLook(): void {
    if (!this.#isLookOutdated || !(this.#setAppearance || this.element.containsKey("AP"))) return;
    this.#isLookOutdated = false;
    const fonts = TextFonts.of(this.#page?.helper.document);
    const look = paintAnnotation(this.element, this.#page?.rotation ?? "rotateAngle0", fonts);
    if (!look) return;
    const { form, bounds, insets } = look;
    this.element.addItems("AP", new PdfDictionary()).addItems("N", new PdfReferenceHolder(form));
    this.element.addItems("Rect", PdfArray.fromRectangle(bounds));
    if (insets) this.element.setArray("RD", insets);
  }

  /** The first of the keys that holds a text. */
  #getText(...keys: string[]): string {
    const texts = keys.map((key) => this.element.getString(key));
    return texts.find((text) => text !== undefined)?.value ?? "";
  }

  /** Writes a text under the key that other programs know, and takes away the one that would hide it. */
  #setText(value: string, oldKey: string, key: string): void {
    if (value === this.#getText(oldKey, key)) return;
    this.element.remove(oldKey);
    this.element.setString(key, value);
  }
}

/** What a new annotation starts from. */
export function createSource(subtype: string): AnnotationSource {
  const element = new PdfDictionary();
  element.setName("Type", "Annot");
  element.setName("Subtype", subtype);
  // Without one nobody would find it on its page.
  element.setArray("Rect", [0, 0, 0, 0]);
  return { element };
}
