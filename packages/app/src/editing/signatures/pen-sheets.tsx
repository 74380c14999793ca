/*
 * Holds the two sheets that the pen's bar opens, one for its width and one for its colour. Both
 * read the cubit and write each change straight back to it, so there is nothing to confirm, and
 * closing a sheet does not undo what it set.
 */
import { Heading } from "react-aria-components";
import { BottomSheet } from "../../elements/bottom-sheet.tsx";
import dialogStyles from "../../elements/dialogs.module.css";
import { Slider } from "../../elements/slider.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { colorsSign } from "../colors/color-lists.ts";
import { ColorRow } from "../colors/colors-tab.tsx";
import styles from "./pen-sheets.module.css";
import { type SignaturePadSettingCubit, widestStroke } from "./signature-pad-setting-cubit.ts";

interface SheetProps {
  cubit: SignaturePadSettingCubit;
}

/** Sets any width. */
export function SignWidthBottomSheet({ cubit }: SheetProps) {
  const tr = useL10n();
  // The slider moves without steps, so this can be a fraction. The number beside it is cut, not
  // rounded: at 7.8 it says 7, while the pen keeps 7.8.
  const { strokeWidth } = useStateOf(cubit);
  return (
    <BottomSheet>
      <Heading slot="title" className={dialogStyles.heading}>
        {tr.width}
      </Heading>
      <div className={styles.width}>
        <Slider
          label={tr.width}
          value={strokeWidth}
          max={widestStroke}
          step="any"
          onChange={(width) => cubit.updateWidth(width)}
        />
        <output>{Math.trunc(strokeWidth)}</output>
      </div>
    </BottomSheet>
  );
}

/** Offers more colours than the bar has room for. */
export function SignColorBottomSheet({ cubit }: SheetProps) {
  // The colour comes from the cubit at each render, so the row marks a new choice at once.
  return (
    <BottomSheet label={useL10n().colorsOption}>
      <ColorRow
        colors={colorsSign}
        color={useStateOf(cubit).signColor}
        onChange={(color) => cubit.updateColor(color)}
      />
    </BottomSheet>
  );
}
