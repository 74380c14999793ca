import { latin1Text } from "../../bytes.ts";
import { PdfArgumentError } from "../../errors.ts";
import { PdfReferenceHolder, PdfStream } from "../../primitives/index.ts";

/** Which sample values stand for none and all of a colour. Programs store the four colours of print inverted. */
const decodeArrays = {
  DeviceGray: [0, 1],
  DeviceRGB: [0, 1, 0, 1, 0, 1],
  DeviceCMYK: [1, 0, 1, 0, 1, 0, 1, 0],
} as const;

interface PixelSize {
  readonly width: number;
  readonly height: number;
}

/** An image with its data and the entries that every image has. */
export function createImage(
  { width, height }: PixelSize,
  data: Uint8Array,
  bitsPerComponent: number,
): PdfStream {
  const image = new PdfStream();
  image.setData(data);
  image.setName("Type", "XObject");
  image.setName("Subtype", "Image");
  image.setNumber("Width", width);
  image.setNumber("Height", height);
  image.setNumber("BitsPerComponent", bitsPerComponent);
  return image;
}

/** Makes an image as opaque as a byte for each pixel says. */
export function setAlpha(image: PdfStream, size: PixelSize, alpha: Uint8Array): void {
  const mask = createImage(size, alpha, 8);
  mask.setName("ColorSpace", "DeviceGray");
  image.addItems("SMask", new PdfReferenceHolder(mask));
}

/** Reads a picture file. The constructor of each kind does the reading, so that a made decoder has a whole picture. */
export abstract class ImageDecoder {
  /** In pixels, as stored. */
  width = 0;
  height = 0;
  bitsPerComponent = 8;
  /** By how many degrees the stored picture is turned clockwise to stand upright. */
  rotation: 0 | 90 | 180 | 270 = 0;
  /** Whether the stored picture is the one in a mirror, left and right exchanged before it is turned. */
  isMirrored = false;
  protected readonly imageData: Uint8Array;
  protected offset: number;

  protected constructor(imageData: Uint8Array, offset: number) {
    this.imageData = imageData;
    this.offset = offset;
  }

  /** The picture as documents hold it. */
  abstract getImageDictionary(): PdfStream;

  protected readByte(): number {
    if (this.offset >= this.imageData.length) {
      throw new PdfArgumentError("invalid offset", {
        code: "damaged",
        name: "offset",
        value: this.offset,
      });
    }
    return this.imageData[this.offset++];
  }

  protected readUInt16(): number {
    return this.readByte() * 0x100 + this.readByte();
  }

  protected readUInt32(): number {
    return this.readUInt16() * 0x10000 + this.readUInt16();
  }

  /** Four bytes as text. */
  protected readString(): string {
    this.offset += 4;
    return latin1Text(this.imageData, this.offset - 4, this.offset);
  }

  protected createImage(data: Uint8Array, bitsPerComponent: number): PdfStream {
    return createImage(this, data, bitsPerComponent);
  }

  protected setColorSpace(image: PdfStream, colorSpace: keyof typeof decodeArrays): void {
    image.setName("ColorSpace", colorSpace);
    image.setArray("Decode", decodeArrays[colorSpace]);
  }
}
