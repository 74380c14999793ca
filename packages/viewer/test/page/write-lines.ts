import { PdfDocument, PdfFontStack, PdfPoint, PdfSize, PdfTrueTypeFont } from "@paperlon/engine";
import { letterSources } from "@paperlon/platform";

declare const fonts: FontFaceSet;

const fontSize = 20;
const lineHeight = 40;
const width = 500;

/** Where the letters of a line stand. */
const baselineOf = (index: number) => lineHeight * (index + 0.75);

/** A document that has each of the texts on a line of its page. */
export function writeLines(lines: readonly string[]): Uint8Array {
  const document = new PdfDocument();
  document.pageSettings.setMargins(0);
  document.pageSettings.size = new PdfSize(width, lineHeight * lines.length);
  document.fallbackFonts.use(letterSources);
  const own = new PdfTrueTypeFont(letterSources.readFont()!, fontSize);
  const font = new PdfFontStack(own, document.fallbackFonts);
  const { graphics } = document.pages.add();
  for (const [index, line] of lines.entries()) {
    const location = new PdfPoint(0, baselineOf(index) - own.baseline);
    graphics.drawString(line, font, { location });
  }
  return document.saveSync();
}

/** The same as the browser writes it: how dark each pixel is. */
export async function drawLines(lines: readonly string[]): Promise<number[]> {
  fonts.add(await new FontFace("common", "url(/fonts/common)").load());
  const context = new OffscreenCanvas(width, lineHeight * lines.length).getContext("2d")!;
  for (const [index, line] of lines.entries()) {
    // The box of a letter that no font has is that of the first one.
    const isCommon = /^[\0-\u06ff]/.test(line);
    context.font = `${fontSize}px ${isCommon ? "common" : "sans-serif"}`;
    context.fontKerning = "none";
    context.direction = /^[\u0590-\u06ff]/.test(line) ? "rtl" : "ltr";
    context.textAlign = "left";
    context.fillText(line, 0, baselineOf(index));
  }
  const { data } = context.getImageData(0, 0, context.canvas.width, context.canvas.height);
  return Array.from(data.filter((_, index) => index % 4 === 3));
}
