import { type CSSProperties, useId } from "react";
import { useL10n } from "../../l10n/l10n.ts";
import { type Color, hexOf, toCss } from "./color.ts";
import styles from "./swatches.module.css";

interface SwatchesProps {
  colors: readonly Color[];
  /** The chosen one, if it is among them. */
  color: Color | undefined;
  onChange: (color: Color) => void;
  look?: "round" | "cell";
}

/** Colours to choose from. Whatever they stand in lays them out. */
export function Swatches({ colors, color, onChange, look = "round" }: SwatchesProps) {
  const name = useId();
  return (
    <div role="radiogroup" className={styles.group} aria-label={useL10n().colorsOption}>
      {colors.map((each) => (
        <input
          key={each}
          type="radio"
          name={name}
          className={`${styles.swatch} ${styles[look]}`}
          style={{ "--color": toCss(each) } as CSSProperties}
          aria-label={`#${hexOf(each)}`}
          checked={each === color}
          onChange={() => onChange(each)}
        />
      ))}
    </div>
  );
}
