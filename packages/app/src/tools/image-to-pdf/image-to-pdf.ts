import { type PdfBitmap, PdfDocument, type PdfPage, PdfRectangle } from "@paperlon/engine";
import type { FileInfo, TaskContext } from "@paperlon/platform";
import { readBitmap } from "@paperlon/viewer/tasks";
import { FilePathManager } from "../../documents/store/file-path-manager.ts";

export interface PictureRequest {
  /** In the order of the pages. */
  readonly images: readonly Blob[];
  /** Without its ending. */
  readonly fileName: string;
}

/**
 * Makes a new file in the Download folder with a sheet of paper for each picture. Reports how many it
 * could read.
 */
export async function convertImagesToPdf(
  { images, fileName }: PictureRequest,
  { report }: Pick<TaskContext<number>, "report">,
): Promise<FileInfo> {
  const document = new PdfDocument();
  for (const [index, image] of images.entries()) {
    drawWhole(await readPicture(image), document.pages.add());
    report(index + 1);
  }
  return FilePathManager.saveBytesToDownloads(document.saveSync(), `${fileName}.pdf`);
}

export async function readPicture(image: Blob): Promise<PdfBitmap> {
  return readBitmap(new Uint8Array(await image.arrayBuffer()));
}

/** Draws a picture in the middle of a page, as large as fits. */
export function drawWhole(bitmap: PdfBitmap, { clientSize, graphics }: PdfPage): void {
  const { width, height } = clientSize;
  const scale = Math.min(width / bitmap.width, height / bitmap.height);
  const [drawnWidth, drawnHeight] = [bitmap.width * scale, bitmap.height * scale];
  const [x, y] = [(width - drawnWidth) / 2, (height - drawnHeight) / 2];
  graphics.drawImage(bitmap, new PdfRectangle(x, y, drawnWidth, drawnHeight));
}
