/*
 * Puts the tools together into the one list that EditPdfScreen hands to its ToolBar. Entries with
 * `tools` are groups, while addSignature stands alone, so whoever reads the list has to tell the
 * two kinds apart.
 */
import { brush } from "./brush/brush.ts";
import type { EditorTool, ToolGroup } from "./editor/editor-tool.ts";
import { highlight, strikethrough, underline } from "./marks/mark-tools.tsx";
import { addImage } from "./pictures/add-image.ts";
import { addSignature } from "./signatures/add-signature.ts";
import { addText } from "./texts/add-text.ts";
import { addWatermark } from "./texts/add-watermark.ts";

/** What the editor can do, as its bar shows it. */
export const editorTools: readonly (EditorTool | ToolGroup)[] = [
  { label: (tr) => tr.add, icon: "add", tools: [addText, addImage, addWatermark] },
  {
    label: (tr) => tr.textStyle,
    icon: "textStyle",
    tools: [brush, highlight, underline, strikethrough],
  },
  addSignature,
];
