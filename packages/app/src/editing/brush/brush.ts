/*
 * Offers drawing as a tool of the editor: starting it drops the selection and makes it the current
 * tool, with its panel and page layer.
 */
import type { EditorTool } from "../editor/editor-tool.ts";
import { BrushLayer } from "./brush-layer.tsx";
import { BrushPanel } from "./brush-panel.tsx";

/** Draws by hand, anywhere on the pages. */
export const brush: EditorTool = {
  label: (tr) => tr.brush,
  icon: "brush",
  start(editor) {
    editor.controller.clearSelection();
    editor.update({ tool: brush, taken: undefined });
  },
  Panel: BrushPanel,
  PageLayer: BrushLayer,
};
