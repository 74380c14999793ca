import { type Color, channelOf } from "./color.ts";

/** A place in the spectrum: hues run along x, and y leads from white to black; both from 0 to 1. */
export interface SpectrumPlace {
  readonly x: number;
  readonly y: number;
}

/** The pure colours, which the hues between are mixed from. */
const hues = [
  [255, 0, 0],
  [255, 255, 0],
  [0, 255, 0],
  [0, 255, 255],
  [0, 0, 255],
  [255, 0, 255],
  [255, 0, 0],
];

const toCss = (channels: readonly number[]) => `rgb(${channels.join(" ")})`;

export const spectrumBackground = [
  "linear-gradient(#fff, #fff0 50%, #0000 50%, #000)",
  `linear-gradient(to right, ${hues.map(toCss).join(", ")})`,
].join(", ");

/** The opaque colour at a place. */
export function colorAt({ x, y }: SpectrumPlace): Color {
  const position = x * (hues.length - 1);
  const index = Math.min(Math.floor(position), hues.length - 2);
  const shade = y < 0.5 ? 255 : 0;
  return hues[index].reduce((color, channel, i) => {
    const hue = mix(channel, hues[index + 1][i], position - index);
    return ((color << 8) | Math.round(mix(hue, shade, Math.abs(2 * y - 1)))) >>> 0;
  }, 0xff);
}

/** The place that is most like a colour. */
export function placeOf(color: Color): SpectrumPlace {
  const [red, green, blue] = channelsOf(color);
  const [least, most] = [Math.min(red, green, blue), Math.max(red, green, blue)];
  const range = most - least || 1;
  const sixths =
    most === red
      ? (green - blue) / range + 6
      : most === green
        ? (blue - red) / range + 2
        : (red - green) / range + 4;
  return { x: (sixths % 6) / 6, y: 1 - lightnessOf(color) };
}

/** From 0, black, to 1, white. */
export function lightnessOf(color: Color): number {
  const channels = channelsOf(color);
  return (Math.min(...channels) + Math.max(...channels)) / 510;
}

const channelsOf = (color: Color) =>
  (["red", "green", "blue"] as const).map((channel) => channelOf(color, channel));

const mix = (from: number, to: number, part: number) => from + (to - from) * part;
