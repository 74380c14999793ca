/*
 * Lets the user choose the brush's colour and width, and shows a dot of that look. Both values
 * live in BrushPdfCubit, which BrushLayer reads when a stroke begins, so a change here counts from
 * the next stroke on.
 */
import { useEffect } from "react";
import { useScreenView } from "../../analytics/use-screen-view.ts";
import { Slider } from "../../elements/slider.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { useBackGuard, usePageHolder } from "../../navigation/route-context.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { toCss } from "../colors/color.ts";
import { ColorsTab } from "../colors/colors-tab.tsx";
import type { Editor } from "../editor/editor.ts";
import styles from "./brush-panel.module.css";
import { BrushPdfCubit } from "./brush-pdf-cubit.ts";

/** The colour and the width of the next stroke. */
export function BrushPanel({ editor }: { readonly editor: Editor }) {
  useScreenView("BrushPdfScreen");
  const tr = useL10n();
  const brush = usePageHolder(BrushPdfCubit);
  const { color, strokeWidth } = useStateOf(brush);
  useBackGuard(() => editor.update({ tool: undefined }));
  // The cleanup runs when the panel goes away or gets another editor, not when colour or width
  // changes.
  useEffect(() => {
    // The other tools have the pages as wide as the screen.
    return () => {
      editor.controller.zoomLevel = 1;
    };
  }, [editor]);
  // Each handler passes along the value it leaves alone, as a Brush needs both. At the greatest
  // width, 32, the dot's radius is 16, which just fills the 32 units of its viewBox.
  return (
    <section className={styles.panel}>
      <ColorsTab color={color} onChange={(color) => brush.update({ color, strokeWidth })} />
      <div className={styles.size}>
        <span aria-hidden="true">{tr.size}</span>
        <Slider
          label={tr.size}
          value={strokeWidth}
          min={1}
          max={32}
          step="any"
          onChange={(strokeWidth) => brush.update({ color, strokeWidth })}
        />
        <svg viewBox="-16 -16 32 32" aria-hidden="true">
          <circle r={strokeWidth / 2} fill={toCss(color)} />
        </svg>
      </div>
    </section>
  );
}
