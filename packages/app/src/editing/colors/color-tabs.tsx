/*
 * Offers three ways to choose a colour, as swatches, as a spectrum and as channel sliders, with
 * the same props so that the picker can swap one for another. The colour lives with the caller,
 * and each tab reports through `onChange`. The spectrum also keeps the place last touched, because
 * a colour alone doesn't always tell where it was picked.
 */
import { type CSSProperties, type PointerEvent, useRef, useState } from "react";
import { locator } from "../../elements/landscape.ts";
import { useOwnTouches } from "../../elements/use-own-touches.ts";
import { useL10n } from "../../l10n/l10n.ts";
import { type Color, hexOf, toCss, withChannel } from "./color.ts";
import { colorGridData } from "./color-lists.ts";
import { ColorSlider } from "./color-sliders.tsx";
import styles from "./color-tabs.module.css";
import { colorAt, lightnessOf, placeOf, spectrumBackground } from "./spectrum.ts";
import { Swatches } from "./swatches.tsx";

export interface ColorTabProps {
  color: Color;
  onChange: (color: Color) => void;
}

export function GridTab(props: ColorTabProps) {
  return (
    <div className={styles.grid}>
      <Swatches {...props} colors={colorGridData} look="cell" />
    </div>
  );
}

export function SpectrumTab({ color, onChange }: ColorTabProps) {
  const area = useRef<HTMLDivElement>(null);
  useOwnTouches(area);
  const [touched, setTouched] = useState(() => placeOf(color));
  // White and black have many places.
  const isThere = colorAt(touched) === withChannel(color, "alpha", 255);
  // The touched place counts as long as it still yields the colour, opacity aside. White touched
  // at x 0.5 would otherwise jump to x 0, where placeOf puts it; a colour changed elsewhere moves
  // the marker to its own place.
  const { x, y } = isThere ? touched : placeOf(color);
  const pick = (event: PointerEvent<HTMLElement>) => {
    const { currentTarget, nativeEvent } = event;
    const position = locator(currentTarget)(nativeEvent);
    const place = {
      x: clamp(position.x / currentTarget.offsetWidth),
      y: clamp(position.y / currentTarget.offsetHeight),
    };
    setTouched(place);
    onChange(colorAt(place));
  };
  const marker = {
    left: `${x * 100}%`,
    top: `${y * 100}%`,
    background: toCss(color),
    borderColor: lightnessOf(color) < 0.7 ? "#fff" : "#000",
  } satisfies CSSProperties;
  return (
    <div
      ref={area}
      className={styles.spectrum}
      style={{ backgroundImage: spectrumBackground }}
      onPointerDown={(event) => {
        // Captured, the pointer keeps sending its moves here after it leaves the area.
        event.currentTarget.setPointerCapture(event.pointerId);
        pick(event);
      }}
      onPointerMove={(event) => {
        if (event.buttons) pick(event);
      }}
    >
      <i style={marker} />
    </div>
  );
}

export function SlidersTab({ color, onChange }: ColorTabProps) {
  return (
    <div className={styles.sliders}>
      {(["red", "green", "blue"] as const).map((type) => (
        <ColorSlider key={type} type={type} color={color} onChange={onChange} />
      ))}
      <p className={styles.hex}>
        {useL10n().displayP3HexColor}
        <output>{hexOf(color)}</output>
      </p>
    </div>
  );
}

/**
 * A drag past the edge stays on it: 330 of 300 pixels gives 1.1, so 1.
 */
function clamp(value: number): number {
  return Math.min(1, Math.max(0, value));
}
