import { type CSSProperties, type KeyboardEvent, useId } from "react";
import { countColumns } from "../../elements/row-keys.ts";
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
    <div
      role="radiogroup"
      className={styles.group}
      aria-label={useL10n().colorsOption}
      onKeyDown={moveByRow}
    >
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

/** Left to itself, a browser takes the arrow keys up and down for those to the sides. */
function moveByRow(event: KeyboardEvent): void {
  const step = { ArrowUp: -1, ArrowDown: 1 }[event.key];
  const swatches = [...event.currentTarget.children] as HTMLElement[];
  const columns = countColumns(swatches);
  if (!step || columns === swatches.length) return;
  event.preventDefault();
  const next = swatches[swatches.indexOf(event.target as HTMLElement) + step * columns];
  next?.focus();
  next?.click();
}
