import { type CSSProperties, useState } from "react";
import { useL10n } from "../../l10n/l10n.ts";
import { type Color, toCss } from "./color.ts";
import { backgroundColors } from "./color-lists.ts";
import styles from "./color-picker-button.module.css";
import { showColorPicker } from "./show-color-picker.tsx";

interface ColorPickerButtonProps {
  color: Color;
  onChange: (color: Color) => void;
}

/** Opens the colour picker. It keeps in sight what was picked there. */
export function ColorPickerButton({ color, onChange }: ColorPickerButtonProps) {
  const [picked, setPicked] = useState(backgroundColors.includes(color) ? undefined : color);
  const pick = async () => {
    const choice = await showColorPicker(picked ?? color);
    if (choice === undefined) return;
    setPicked(choice);
    onChange(choice);
  };
  return <RainbowButton picked={picked} onClick={pick} />;
}

interface RainbowButtonProps {
  /** What is shown in the middle of all colours. */
  picked?: Color | undefined;
  onClick: () => void;
}

/** The way to more colours than those beside it. */
export function RainbowButton({ picked, onClick }: RainbowButtonProps) {
  return (
    <button
      type="button"
      className={styles.button}
      aria-label={useL10n().colorsOption}
      onClick={onClick}
    >
      {picked !== undefined && <i style={{ "--color": toCss(picked) } as CSSProperties} />}
    </button>
  );
}
