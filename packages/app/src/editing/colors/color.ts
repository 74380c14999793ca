/** A colour as a number of 32 bits: its opacity, red, green and blue, 8 bits each. */
export type Color = number;

export const black: Color = 0xff000000;
export const white: Color = 0xffffffff;

const shifts = { alpha: 24, red: 16, green: 8, blue: 0 };

export type Channel = keyof typeof shifts;

/** From 0 to 255. */
export function channelOf(color: Color, channel: Channel): number {
  return (color >>> shifts[channel]) & 0xff;
}

export function withChannel(color: Color, channel: Channel, value: number): Color {
  const shift = shifts[channel];
  return ((color & ~(0xff << shift)) | (value << shift)) >>> 0;
}

/** From 0 to 1. */
export function opacityOf(color: Color): number {
  return channelOf(color, "alpha") / 255;
}

/** Red, green and blue, such as "ff0000". */
export function hexOf(color: Color): string {
  return (color & 0xffffff).toString(16).padStart(6, "0");
}

/** An opaque colour by its red, green and blue, as `hexOf` gives them. */
export function fromHex(hex: string): Color {
  return Number.parseInt(`ff${hex}`, 16);
}

/** The colour with its opacity, as style sheets and canvases take it. */
export function toCss(color: Color): string {
  return `#${hexOf(color)}${channelOf(color, "alpha").toString(16).padStart(2, "0")}`;
}

/** Takes colours as they were kept. Throws where they are none. */
export function readColors(json: unknown): readonly Color[] {
  const isColor = (value: unknown) => value === (value as number) >>> 0;
  if (Array.isArray(json) && json.every(isColor)) return json;
  throw new Error("These are no colours");
}
