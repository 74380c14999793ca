/*
 * Makes the three tools that mark selected text, all from one factory. Starting one makes it the
 * current tool and asks for a selection; its panel then watches the selected text and adds an
 * annotation for it in the chosen colour. The colours live in a page's holder, apart from the
 * panel.
 */
import { TextMarkupAnnotation } from "@paperlon/viewer";
import { useEffect, useEffectEvent } from "react";
import { ToastUtil } from "../../elements/toast.tsx";
import { L10n, useL10n } from "../../l10n/l10n.ts";
import { usePageHolder } from "../../navigation/route-context.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { hexOf } from "../colors/color.ts";
import { colorsEdit } from "../colors/color-lists.ts";
import { ColorRow } from "../colors/colors-tab.tsx";
import type { Editor } from "../editor/editor.ts";
import type { EditorTool } from "../editor/editor-tool.ts";
import { MarkColors } from "./mark-colors.ts";
import styles from "./mark-tools.module.css";

type MarkType = "highlight" | "underline" | "strikethrough";

/** How long fingers leave a selection as it is before it is marked, in milliseconds. */
const pause = 600;

export const highlight = createTool("highlight");
export const underline = createTool("underline");
export const strikethrough = createTool("strikethrough");

function createTool(type: MarkType): EditorTool {
  // `start` can name the tool itself because it runs only after this constant is set.
  const tool: EditorTool = {
    label: (tr) => tr[type],
    icon: type,
    start(editor) {
      editor.update({ tool, taken: undefined });
      ToastUtil.showInMiddle(L10n.tr.selectText);
    },
    Panel: ({ editor }) => <MarkPanel editor={editor} type={type} />,
  };
  return tool;
}

/** Marks each text that is selected, in the colour that is chosen here. */
function MarkPanel({ editor, type }: { readonly editor: Editor; readonly type: MarkType }) {
  const tr = useL10n();
  const colors = usePageHolder(MarkColors);
  // Underlines and strikethroughs share one colour, so a change in one shows in the other.
  const kind = type === "highlight" ? "highlight" : "line";
  const color = useStateOf(colors)[kind];
  const selectedText = useStateOf(editor.selectedText);
  // Reads the colour of the latest render without being a dependency below, so that choosing
  // another colour does not mark the same selection again.
  const mark = useEffectEvent(() => {
    const lines = editor.controller.getSelectedTextLines();
    if (lines.length === 0) return;
    const annotation = new TextMarkupAnnotation(type, lines);
    annotation.color = `#${hexOf(color)}`;
    editor.controller.addAnnotation(annotation);
  });
  useEffect(() => {
    if (!selectedText) return;
    // Without handles to drag, the selection is marked at once, with no timer to clear.
    if (!editor.controller.hasSelectionHandles) return mark();
    // Each new selection starts the wait again: with changes at 0 and 400 milliseconds, the mark
    // comes at 1000.
    const timer = setTimeout(() => mark(), pause);
    // Lets `useKeptEdits` have the waiting mark made before it saves the document.
    editor.hurry = () => mark();
    return () => {
      clearTimeout(timer);
      editor.hurry = undefined;
    };
  }, [editor, selectedText]);
  return (
    <section className={styles.panel}>
      <h2>{tr.textStyle}</h2>
      <ColorRow
        colors={colorsEdit}
        color={color}
        onChange={(next) => colors.update({ ...colors.state, [kind]: next })}
      />
    </section>
  );
}
