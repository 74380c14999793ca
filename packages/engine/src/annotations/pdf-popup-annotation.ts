// ISO 32000-2, 12.5.6.4: text annotations.

import type { PdfRectangle } from "../geometry.ts";
import type { PdfColor } from "../graphics/pdf-color.ts";
import { readIcon, readNoteColor, readNotePlace } from "./painting/note.ts";
import type { PdfPopupIcon } from "./painting/note-icons.ts";
import { type AnnotationSource, createSource, PdfAnnotation } from "./pdf-annotation.ts";

export interface PdfPopupAnnotationOptions {
  readonly bounds: PdfRectangle;
  readonly text?: string;
}

/** A note: an icon on the page, whose text viewers show on demand. */
export class PdfPopupAnnotation extends PdfAnnotation {
  constructor(options: PdfPopupAnnotationOptions);
  /** @internal */
  constructor(source: AnnotationSource);
  constructor(source: PdfPopupAnnotationOptions | AnnotationSource) {
    super("element" in source ? source : createSource("Text"));
    if ("element" in source) return;
    this.bounds = source.bounds;
    this.text = source.text ?? "";
    this.element.setName("Name", "Note");
  }

  /** What the note is filled with, also where the file names no colour. */
  get shownColor(): PdfColor {
    return readNoteColor(this.element);
  }

  /** Where the note is seen, also where the file gives it no size. */
  get shownBounds(): PdfRectangle {
    const place = readNotePlace(this.element);
    return place ? this.fromNative.transformBounds(place) : this.bounds;
  }

  get icon(): PdfPopupIcon {
    return readIcon(this.element);
  }

  set icon(value: PdfPopupIcon) {
    if (value === this.icon) return;
    this.element.setName("Name", value[0].toUpperCase() + value.slice(1));
    this.lookChanged();
  }
}
