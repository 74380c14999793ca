/*
 * Writes drawings into a document, page by page and in their given order. Pictures are decoded
 * first, since the drawing itself runs without a pause. A drawing goes into the page's own
 * graphics unless it meets an area that annotations cover; then it becomes a stamp annotation, so
 * that it isn't hidden beneath them.
 */
import {
  equalBytes,
  type PdfBitmap,
  type PdfDocument,
  type PdfFont,
  PdfFontStack,
  type PdfGraphics,
  type PdfPageRotateAngle,
  PdfPath,
  PdfPen,
  PdfPoint,
  PdfRectangle,
  PdfSolidBrush,
  PdfStampAnnotation,
  PdfStandardFont,
  PdfTemplate,
  PdfTransformationMatrix,
} from "@paperlon/engine";
import { fromCssColor } from "../css-color.ts";
import type { DrawingRecord } from "./document-drawings.ts";
import type { DrawnStroke, DrawnText } from "./drawing.ts";
import { findBounds, findPlace } from "./drawing-place.ts";
import { readBitmap } from "./read-bitmap.ts";
import type { TextLayout } from "./text-layout.ts";

type Look = DrawingRecord["look"];

/** Makes drawings a part of what their pages show. */
export async function writeDrawings(
  document: PdfDocument,
  drawings: readonly DrawingRecord[],
): Promise<void> {
  // The only wait, and it comes before the document is touched: a picture that can't be read
  // rejects the promise while the pages are still unchanged.
  const bitmaps = await readBitmaps(drawings);
  const fonts = new Map<string, PdfFont>();
  const findFont = ({ font: family, fontSize, text }: DrawnText) => {
    // Texts of one family and size, such as "helvetica 12", share a font stack; what depends on
    // the letters is asked of it for each text below.
    const key = `${family} ${fontSize}`;
    let font = fonts.get(key);
    if (!font) {
      font = new PdfFontStack(new PdfStandardFont(family, fontSize), document.fallbackFonts);
      fonts.set(key, font);
    }
    return font.forText(text);
  };
  const draw = (graphics: PdfGraphics, look: Look, rotation: PdfPageRotateAngle) => {
    // Opacity and transform hold for this look alone, because the restore at the end takes them
    // back before the next one.
    graphics.save();
    if (look.opacity < 1) graphics.setTransparency(Math.max(0, look.opacity));
    if (look.type === "stroke") {
      drawStroke(graphics, look);
    } else {
      const { width, height } = look;
      graphics.transform(findPlace(look, rotation));
      if (look.type === "text") drawText(graphics, look, findFont(look));
      else graphics.drawImage(bitmaps.get(look.file)!, new PdfRectangle(0, 0, width, height));
    }
    graphics.restore();
  };
  // Looks stay in the order of the list, so later ones are painted over earlier ones.
  const pages = new Map<number, Look[]>();
  for (const { pageNumber, look } of drawings) {
    const looks = pages.get(pageNumber);
    if (looks) looks.push(look);
    else pages.set(pageNumber, [look]);
  }
  for (const [pageNumber, looks] of pages) {
    const page = document.pages.at(pageNumber - 1);
    const places = looks.map((look) => findBounds(look, page.rotation));
    document.form.uncover(page, places);
    const covers = page.annotations.covers;
    for (const [index, look] of looks.entries()) {
      const bounds = places[index];
      if (!covers.some((cover) => cover.intersection(bounds))) {
        draw(page.graphics, look, page.rotation);
        continue;
      }
      // On the screen it lies above them, and so does what comes later.
      const template = new PdfTemplate(bounds.width, bounds.height);
      // The template starts at its own corner, while looks are drawn in page coordinates: with
      // bounds at 100, 200 that point of the page moves to 0, 0.
      template.graphics!.translateTransform(-bounds.x, -bounds.y);
      draw(template.graphics!, look, page.rotation);
      page.annotations.add(new PdfStampAnnotation(template, bounds.location));
      // Without this a stroke that crosses only the new stamp, and no earlier cover, would go into
      // the page's graphics and end up below it.
      covers.push(bounds);
    }
  }
}

function drawStroke(graphics: PdfGraphics, { path, color, lineWidth }: DrawnStroke): void {
  const pen = new PdfPen(fromCssColor(color), { width: lineWidth });
  // Matches the round caps and joins that the screen gives its strokes.
  pen.isRound = true;
  graphics.drawPath(PdfPath.fromData(path), { pen });
}

function drawText(graphics: PdfGraphics, look: DrawnText & TextLayout, font: PdfFont): void {
  const brush = new PdfSolidBrush(fromCssColor(look.color));
  for (const { text, x, y, width } of look.lines) {
    // Makes the file's line as wide as the screen's: 120 points there and 125 in the file's font
    // give 0.96. A line with no width in either gives 0 / 0, which is not a number and fails the
    // test below.
    const stretch = Number((width / font.measureString(text).width).toFixed(3));
    // Nothing is to be seen of an empty line.
    if (!(stretch > 0 && stretch < Number.POSITIVE_INFINITY)) continue;
    graphics.save();
    graphics.transform(PdfTransformationMatrix.placing(x, y, stretch, 1));
    // Raised by the baseline, so that the letters stand on the line's `y` instead of hanging from
    // it.
    graphics.drawString(text, font, { brush, location: new PdfPoint(0, -font.baseline) });
    graphics.restore();
  }
}

/** Pictures with the same bytes become one. */
async function readBitmaps(drawings: readonly DrawingRecord[]): Promise<Map<Blob, PdfBitmap>> {
  const pictures: { readonly bytes: Uint8Array; readonly bitmap: PdfBitmap }[] = [];
  const bitmaps = new Map<Blob, PdfBitmap>();
  for (const { look } of drawings) {
    // The same `Blob` is read once; different ones with equal bytes are found below, after
    // reading.
    if (look.type !== "picture" || bitmaps.has(look.file)) continue;
    const bytes = new Uint8Array(await look.file.arrayBuffer());
    let picture = pictures.find((each) => equalBytes(each.bytes, bytes));
    if (!picture) {
      picture = { bytes, bitmap: await readBitmap(bytes) };
      pictures.push(picture);
    }
    // Each picture's file gets an entry, which `draw` relies on when it looks up the bitmap.
    bitmaps.set(look.file, picture.bitmap);
  }
  return bitmaps;
}
