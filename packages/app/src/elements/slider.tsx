import type { CSSProperties } from "react";
import styles from "./slider.module.css";

interface SliderProps {
  /** What a screen reader calls it. */
  label: string;
  value: number;
  /** 0 when it isn't given. */
  min?: number;
  max: number;
  /** Whole numbers when it isn't given. */
  step?: number | "any";
  onChange: (value: number) => void;
  /** For a broad track that shows what it leads to: its background, and the colour of the thumb. */
  track?: string;
  thumb?: string;
}

/** Lets the user slide to a number. */
export function Slider(props: SliderProps) {
  const { label, value, min = 0, max, step = 1, onChange, track, thumb } = props;
  const style = {
    "--part": (value - min) / (max - min),
    "--thumb": thumb,
    background: track,
  } as CSSProperties;
  return (
    <input
      type="range"
      className={`${styles.slider} ${track ? styles.broad : styles.thin}`}
      style={style}
      aria-label={label}
      value={value}
      min={min}
      max={max}
      step={step}
      onChange={({ target }) => onChange(target.valueAsNumber)}
    />
  );
}
