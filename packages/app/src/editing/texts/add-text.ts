/*
 * Puts an empty text on a page through the editor and at once opens the sheet in which it is
 * typed. The tool and the placed kind share `write`, so first typing and later editing run the
 * same way.
 */
import type { Drawing, DrawnText } from "@paperlon/viewer";
import { L10n } from "../../l10n/l10n.ts";
import type { Editor, PlacedKind } from "../editor/editor.ts";
import type { EditorTool } from "../editor/editor-tool.ts";
import { edge } from "../editor/placing.ts";
import { writeText } from "./write-text.ts";

/** In pixels on the screen. */
const firstSize = 24;

const text: PlacedKind<DrawnText> = {
  title: (tr) => tr.addText,
  sizes: [8, 100],
  edit: write,
};

export const addText: EditorTool = {
  label: (tr) => tr.addText,
  icon: "text",
  async start(editor) {
    // Dividing by the scale turns screen pixels into the page's own measure: at a scale of 2, the
    // 24 pixels become a font size of 12.
    const drawing = await editor.place(text, (geometry) => ({
      type: "text",
      text: "",
      font: "helvetica",
      fontSize: firstSize / geometry.scale,
      color: "#000000",
      alignment: "left",
      maxWidth: (geometry.view.width - 2 * edge) / geometry.scale,
      position: { x: 0, y: 0 },
      angle: 0,
      opacity: 1,
    }));
    // Without a drawing there is nothing to write in, so no sheet opens.
    if (drawing) await write(editor, drawing);
  },
};

function write(editor: Editor, drawing: Drawing<DrawnText>): Promise<void> {
  return writeText(editor, drawing, { title: L10n.tr.addText });
}
