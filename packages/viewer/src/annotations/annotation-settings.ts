import type { Annotation } from "./annotation.ts";
import type { AnnotationType } from "./annotation-entries.ts";

type ColorSettings = Readonly<Record<AnnotationType, { color: string }>>;

/** What annotations look like that nobody gave a colour, and the frame around the selected one. */
export class PdfAnnotationSettings implements ColorSettings {
  readonly highlight = { color: "#ffeb3b" };
  readonly underline = { color: "#4caf50" };
  readonly strikethrough = { color: "#f44336" };
  readonly squiggly = { color: "#4caf50" };
  readonly stickyNote = { color: "#ffeb3b" };
  readonly selector = { color: "#6750a4", lockedColor: "#9e9e9e" };

  frameColorOf({ isLocked }: Annotation): string {
    return isLocked ? this.selector.lockedColor : this.selector.color;
  }
}
