/*
 * Builds a note whose single box starts at the given point and takes its width and height from the
 * icon's entry in `noteIcons`.
 */
import { noteIcons, type PdfPoint, type PdfPopupIcon } from "@paperlon/engine";
import { Annotation, unsaid } from "./annotation.ts";

export class StickyNoteAnnotation extends Annotation {
  readonly icon: PdfPopupIcon;

  constructor(icon: PdfPopupIcon, pageNumber: number, { x, y }: PdfPoint, text = "") {
    const { width, height } = noteIcons[icon].size;
    super(pageNumber, {
      ...unsaid,
      type: "stickyNote",
      icon,
      isHanging: true,
      boxes: [{ x, y, width, height }],
      text,
    });
    this.icon = icon;
  }
}
