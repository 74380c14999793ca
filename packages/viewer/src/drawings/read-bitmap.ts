import { PdfBitmap } from "@paperlon/engine";

/** Takes any kind of picture that the browser shows, also in a form that PDF files don't know. */
export async function readBitmap(bytes: Uint8Array<ArrayBuffer>): Promise<PdfBitmap> {
  try {
    return new PdfBitmap(bytes);
  } catch {
    const picture = await createImageBitmap(new Blob([bytes]));
    const canvas = new OffscreenCanvas(picture.width, picture.height);
    canvas.getContext("2d")!.drawImage(picture, 0, 0);
    const png = await canvas.convertToBlob();
    return new PdfBitmap(new Uint8Array(await png.arrayBuffer()));
  }
}
