/*
 * Shows labelled sliders for the parts of a colour and hands back whole colours, not bare channel
 * values. Neither slider keeps state: each reads its channel from the `color` it is given, and a
 * move calls `onChange` with that colour changed in this one channel by withChannel. The output
 * beside it changes once the owner passes the new colour back in.
 */
import type { ReactNode } from "react";
import { Slider } from "../../elements/slider.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { type Channel, type Color, channelOf, opacityOf, toCss, withChannel } from "./color.ts";
import styles from "./color-sliders.module.css";

interface ColorSliderProps {
  color: Color;
  onChange: (color: Color) => void;
}

/** The colour that each channel's slider leads to. */
const fullColors = { red: 0xffff0000, green: 0xff00ff00, blue: 0xff0101ff };

export type ColorType = Exclude<Channel, "alpha">;

/** Sets how much red, green or blue is in a colour. */
export function ColorSlider({ type, color, onChange }: ColorSliderProps & { type: ColorType }) {
  const tr = useL10n();
  const label = { red: tr.redOption, green: tr.greenOption, blue: tr.blueOption }[type];
  const value = channelOf(color, type);
  // Track and thumb start from the full colour, not from `color`, so they show this channel alone:
  // red at 128 gives a thumb of #800000ff.
  const full = fullColors[type];
  return (
    <Labelled label={label} value={value}>
      <Slider
        label={label}
        value={value}
        max={255}
        onChange={(value) => onChange(withChannel(color, type, value))}
        track={towards("#000", full)}
        thumb={toCss(withChannel(full, type, value))}
      />
    </Labelled>
  );
}

export function OpacitySlider({ color, onChange }: ColorSliderProps) {
  const label = useL10n().opacityOption;
  const percent = Math.round(opacityOf(color) * 100);
  // Rounding down here and to the nearest above agree: 50 gives 127, and 127 / 255 reads as 50
  // again, so the slider stays where it was put.
  const change = (percent: number) =>
    onChange(withChannel(color, "alpha", Math.floor((percent * 255) / 100)));
  return (
    <Labelled label={label} value={`${percent}%`}>
      <Slider
        label={label}
        value={percent}
        max={100}
        onChange={change}
        track={`${towards("transparent", withChannel(color, "alpha", 255))}, var(--chequers)`}
        thumb={toCss(color)}
      />
    </Labelled>
  );
}

/** A gradient that begins where the slider does. */
function towards(from: string, color: Color): string {
  return `linear-gradient(to var(--toward), ${from} 5%, ${toCss(color)} 95%)`;
}

interface LabelledProps {
  label: string;
  value: number | string;
  children: ReactNode;
}

function Labelled({ label, value, children }: LabelledProps) {
  return (
    <div className={styles.slider}>
      <p>{label}</p>
      {children}
      <output>{value}</output>
    </div>
  );
}
