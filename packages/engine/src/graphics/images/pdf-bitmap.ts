// ISO 32000-2, 8.9: images.

import { PdfArgumentError } from "../../errors.ts";
import type { IPdfWrapper, PdfStream } from "../../primitives/index.ts";
import type { ImageDecoder } from "./image-decoder.ts";
import { JpegDecoder } from "./jpeg-decoder.ts";
import { PngDecoder } from "./png-decoder.ts";

/** A picture to draw, made from the bytes of a PNG or JPEG file. It can be drawn any number of times. */
export class PdfBitmap implements IPdfWrapper {
  /** In pixels, as displayed. */
  readonly width: number;
  readonly height: number;
  /** @internal By how many degrees the stored picture is turned clockwise to stand upright. */
  readonly rotation: ImageDecoder["rotation"];
  /** @internal Whether left and right are exchanged before that. */
  readonly isMirrored: boolean;
  /** @internal The image that all pages share which show the picture. */
  readonly element: PdfStream;

  constructor(imageData: Uint8Array) {
    const decoder = getDecoder(imageData);
    if (!decoder)
      throw new PdfArgumentError("Invalid/Unsupported image stream", { code: "unsupported" });
    const { width, height, rotation, isMirrored } = decoder;
    const isOnSide = rotation === 90 || rotation === 270;
    this.width = isOnSide ? height : width;
    this.height = isOnSide ? width : height;
    this.rotation = rotation;
    this.isMirrored = isMirrored;
    this.element = decoder.getImageDictionary();
  }
}

const signatures: [number[], new (imageData: Uint8Array) => ImageDecoder][] = [
  [[137, 80, 78, 71, 13, 10, 26, 10], PngDecoder],
  [[255, 216], JpegDecoder],
];

function getDecoder(imageData: Uint8Array): ImageDecoder | undefined {
  const match = signatures.find(([bytes]) => bytes.every((byte, i) => imageData[i] === byte));
  return match && new match[1](imageData);
}
