import { noteIcons, type PdfPoint, type PdfPopupIcon } from "@paperlon/engine";
import { Annotation } from "./annotation.ts";

export class StickyNoteAnnotation extends Annotation {
  constructor(icon: PdfPopupIcon, pageNumber: number, { x, y }: PdfPoint, text = "") {
    const { width, height } = noteIcons[icon].size;
    super(pageNumber, {
      type: "stickyNote",
      icon,
      isHanging: true,
      boxes: [{ x, y, width, height }],
      color: "",
      opacity: 1,
      text,
    });
  }
}
