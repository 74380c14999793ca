/*
 * Puts an empty, half transparent, slanted text on a page and has it written in the same sheet as
 * other texts. Later edits go through the placed kind, which also hands the sheet a check for
 * blank text.
 */
import type { Drawing, DrawnText } from "@paperlon/viewer";
import { L10n } from "../../l10n/l10n.ts";
import type { PlacedKind } from "../editor/editor.ts";
import type { EditorTool } from "../editor/editor-tool.ts";
import { writeText } from "./write-text.ts";

/** In pixels on the screen. */
const firstSize = 24;

/** -0.7 radians, in degrees. */
const firstAngle = -40.107;

const watermark: PlacedKind<DrawnText> = {
  title: (tr) => tr.addWatermark,
  sizes: [8, 500],
  canTurn: true,
  edit(editor, drawing: Drawing<DrawnText>) {
    const { watermarkContent: title, pleaseEnter } = L10n.tr;
    // Spaces alone count as blank. The message only informs: the sheet can still be closed, and
    // `writeText` then removes a drawing whose text is blank.
    const validate = (text: string) => (text.trim() === "" ? pleaseEnter : undefined);
    void writeText(editor, drawing, { title, validate });
  },
};

export const addWatermark: EditorTool = {
  label: (tr) => tr.watermark,
  icon: "watermark",
  async start(editor) {
    // Nothing limits the width here, unlike for a plain text.
    const drawing = await editor.place(watermark, ({ scale }) => ({
      type: "text",
      text: "",
      font: "timesRoman",
      fontSize: firstSize / scale,
      color: "#000000",
      alignment: "center",
      position: { x: 0, y: 0 },
      angle: firstAngle,
      opacity: 0.5,
    }));
    if (drawing) await writeText(editor, drawing, { title: L10n.tr.watermarkContent });
  },
};
