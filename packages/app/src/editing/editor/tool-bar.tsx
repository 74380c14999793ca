/*
 * Shows the foot of the editor as its state has it: the panel of the current tool, and below it
 * the tools of the open group or, without one, those passed in. Taps only update the state or
 * start a tool, and the bar follows from what the state then holds. A tool with a `PageLayer`
 * hides the items while it is current.
 */
import { useEffect } from "react";
import { BottomSheetItem, BottomSheetRow } from "../../elements/bottom-sheet-item.tsx";
import { IconButton } from "../../elements/icon-button.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import type { Editor } from "./editor.ts";
import type { EditorTool, ToolGroup } from "./editor-tool.ts";
import styles from "./tool-bar.module.css";

interface ToolBarProps {
  readonly editor: Editor;
  readonly tools: readonly (EditorTool | ToolGroup)[];
}

/** Offers the tools, or those of the group that was tapped. */
export function ToolBar({ editor, tools }: ToolBarProps) {
  const tr = useL10n();
  const { group, tool } = useStateOf(editor.state);
  // Without a tool there is no panel either, and the bar is not raised.
  const { Panel } = tool ?? {};
  // The second of a double tap is not meant for the tools that the first one brings.
  useEffect(() => appRouter.taps.show(group), [group]);
  return (
    <footer className={Panel ? `${styles.bar} ${styles.raised}` : styles.bar}>
      {Panel && <Panel editor={editor} />}
      {!tool?.PageLayer && (
        <div className={styles.items}>
          {group && (
            <IconButton
              icon="arrowBack"
              label={tr.back}
              onClick={() => editor.update({ group: undefined, tool: undefined })}
            />
          )}
          <BottomSheetRow key={group?.icon}>
            {(group?.tools ?? tools).map((item) => (
              <BottomSheetItem
                key={item.icon}
                icon={item.icon}
                label={item.label(tr)}
                isSelected={item === tool}
                onTap={() => {
                  // Only groups have `tools`. Opening one leaves the current tool as it is, while
                  // the back button clears both.
                  if ("tools" in item) editor.update({ group: item });
                  else void editor.start(item);
                }}
              />
            ))}
          </BottomSheetRow>
        </div>
      )}
    </footer>
  );
}
