import { PdfColor } from "@paperlon/engine";

/** Gives a colour in the form "#rrggbb". */
export function toCssColor({ r, g, b }: PdfColor): string {
  return `#${[r, g, b].map((channel) => channel.toString(16).padStart(2, "0")).join("")}`;
}

/** Reads a colour of the form "#rrggbb". */
export function fromCssColor(color: string): PdfColor {
  const channels = Number.parseInt(color.slice(1), 16);
  return new PdfColor(channels >> 16, (channels >> 8) & 255, channels & 255);
}
