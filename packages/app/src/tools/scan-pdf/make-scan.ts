import { type PdfBitmap, PdfDocument, PdfPageSettings, PdfSize } from "@paperlon/engine";
import { drawWhole, readPicture } from "../image-to-pdf/image-to-pdf.ts";

/** Makes a PDF whose pages are photos of paper, each in the photo's own proportions. */
export async function makeScan(photos: readonly Blob[]): Promise<Blob> {
  const document = new PdfDocument();
  for (const photo of photos) {
    const bitmap = await readPicture(photo);
    drawWhole(bitmap, document.pages.add(fitPaper(bitmap)));
  }
  return new Blob([document.saveSync() as Uint8Array<ArrayBuffer>], { type: "application/pdf" });
}

/** A page without margins that has the picture's proportions and is as long as a sheet of A4. */
function fitPaper({ width, height }: PdfBitmap): PdfPageSettings {
  const scale = 842 / Math.max(width, height);
  const size = new PdfSize(width * scale, height * scale);
  return new PdfPageSettings(size, width > height ? "landscape" : "portrait");
}
