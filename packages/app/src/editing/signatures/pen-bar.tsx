/*
 * Shows the pen's settings in a bar: three fixed widths and the recent colours, each with a button
 * that opens a sheet for more. The bar and its sheets share one cubit, so what is set in a sheet
 * shows here as well. Nothing is kept in the bar itself.
 */
import { useId } from "react";
import { IconButton } from "../../elements/icon-button.tsx";
import { Icon } from "../../elements/icons/icon.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { RainbowButton } from "../colors/color-picker-button.tsx";
import { Swatches } from "../colors/swatches.tsx";
import styles from "./pen-bar.module.css";
import { SignColorBottomSheet, SignWidthBottomSheet } from "./pen-sheets.tsx";
import type { SignaturePadSettingCubit } from "./signature-pad-setting-cubit.ts";

/**
 * Shortcuts only; the sheet can set widths between them.
 */
const widths = [
  { width: 2, icon: "lineThin" },
  { width: 10, icon: "lineMedium" },
  { width: 20, icon: "lineThick" },
] as const;

/** The width and the colour of the pen. */
export function PenBar({ cubit }: { cubit: SignaturePadSettingCubit }) {
  const tr = useL10n();
  // Radio buttons with the same name exclude each other, so each bar needs a name of its own.
  const name = useId();
  // A radio button is checked only when its width matches exactly: at 7, set in the sheet, none of
  // them is.
  const { strokeWidth, signColor, recentColors } = useStateOf(cubit);
  const showWidths = () => appRouter.show(() => <SignWidthBottomSheet cubit={cubit} />);
  const showColors = () => appRouter.show(() => <SignColorBottomSheet cubit={cubit} />);
  return (
    <footer className={styles.bar}>
      <div className={styles.widths} role="radiogroup" aria-label={tr.width}>
        {widths.map(({ width, icon }) => (
          <label key={width}>
            <input
              type="radio"
              name={name}
              aria-label={`${width}`}
              checked={width === strokeWidth}
              onChange={() => cubit.updateWidth(width)}
            />
            <Icon name={icon} />
          </label>
        ))}
        <IconButton icon="tuning" label={tr.width} onClick={showWidths} />
      </div>
      <hr />
      <div className={styles.colors}>
        <RainbowButton onClick={showColors} />
        <Swatches
          colors={recentColors}
          color={signColor}
          onChange={(color) => cubit.updateColor(color)}
        />
      </div>
    </footer>
  );
}
