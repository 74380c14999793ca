import { type ReactNode, useEffect, useRef } from "react";
import type { Color } from "./color.ts";
import { backgroundColors } from "./color-lists.ts";
import { ColorPickerButton } from "./color-picker-button.tsx";
import styles from "./colors-tab.module.css";
import { Swatches } from "./swatches.tsx";

interface ColorsTabProps {
  color: Color;
  onChange: (color: Color) => void;
}

/** A row of colours to draw and write in, and the way to any other. */
export function ColorsTab(props: ColorsTabProps) {
  return (
    <ColorRow {...props} colors={backgroundColors}>
      <ColorPickerButton {...props} />
    </ColorRow>
  );
}

interface ColorRowProps extends ColorsTabProps {
  colors: readonly Color[];
  /** What stands before the colours. */
  children?: ReactNode;
}

/** A row of colours. It begins where the chosen one is seen. */
export function ColorRow({ children, ...swatches }: ColorRowProps) {
  const row = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const { clientWidth } = row.current!;
    const chosen = row.current!.querySelector<HTMLElement>(":checked");
    if (chosen)
      row.current!.scrollLeft = chosen.offsetLeft + (chosen.offsetWidth - clientWidth) / 2;
  }, []);
  return (
    <div ref={row} className={styles.row}>
      {children}
      <Swatches {...swatches} />
    </div>
  );
}
