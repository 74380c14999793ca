// ITU-T T.81, Annex B: the markers of a JPEG file.

import { latin1Text } from "../../bytes.ts";
import { PdfArgumentError } from "../../errors.ts";
import { PdfDictionary, type PdfStream } from "../../primitives/index.ts";
import { ImageDecoder } from "./image-decoder.ts";

const colorSpaces: Record<number, "DeviceGray" | "DeviceCMYK"> = {
  1: "DeviceGray",
  4: "DeviceCMYK",
};
/** What the orientations of EXIF ask for. Front cameras store what a mirror shows. */
const rotations: Record<number, 90 | 180 | 270> = { 3: 180, 4: 180, 5: 270, 6: 90, 7: 90, 8: 270 };
const mirroredOrientations = [2, 4, 5, 7];
const orientationTag = 274;

/** Reads what a document has to say about a JPEG file. The file itself goes into it as it is. */
export class JpegDecoder extends ImageDecoder {
  #componentCount = 0;
  #orientation = 0;

  constructor(imageData: Uint8Array) {
    // A copy, since the caller may put something else into its bytes before the document is saved.
    super(new Uint8Array(imageData), 2);
    this.#readHeader();
  }

  getImageDictionary(): PdfStream {
    const image = this.createImage(this.imageData, this.bitsPerComponent);
    image.compress = false;
    image.setName("Filter", "DCTDecode");
    this.setColorSpace(image, colorSpaces[this.#componentCount] ?? "DeviceRGB");
    const parameters = new PdfDictionary();
    parameters.setNumber("Columns", this.width);
    parameters.setBoolean("BlackIs1", true);
    parameters.setNumber("K", -1);
    parameters.setNumber("Predictor", 15);
    parameters.setNumber("BitsPerComponent", this.bitsPerComponent);
    image.addItems("DecodeParms", parameters);
    return image;
  }

  /** Goes from segment to segment, up to the one that begins the frame. */
  #readHeader(): void {
    for (;;) {
      const marker = this.#readMarker();
      const length = this.readUInt16();
      const end = this.offset + length - 2;
      if (isStartOfFrame(marker)) {
        this.readByte();
        this.height = this.readUInt16();
        this.width = this.readUInt16();
        this.#componentCount = this.readByte();
        if (this.width === 0 || this.height === 0) throw damaged();
        this.rotation = rotations[this.#orientation] ?? 0;
        this.isMirrored = mirroredOrientations.includes(this.#orientation);
        return;
      }
      if (length < 2) throw damaged();
      if (marker === 0xe1) {
        this.#orientation ||= readOrientation(this.imageData.subarray(this.offset, end));
      }
      this.offset = end;
    }
  }

  /** Some programs leave stray bytes between the segments. */
  #readMarker(): number {
    for (let previous = 0; ; ) {
      const byte = this.readByte();
      if (previous === 0xff && byte !== 0xff && byte !== 0) return byte;
      previous = byte;
    }
  }
}

function damaged(): PdfArgumentError {
  return new PdfArgumentError("Error decoding JPEG image", { code: "damaged" });
}

/** C4, C8 and CC lie among the frames' markers and mean something else. */
function isStartOfFrame(marker: number): boolean {
  return marker >= 0xc0 && marker <= 0xcf && marker !== 0xc4 && marker !== 0xc8 && marker !== 0xcc;
}

/** The orientation in the EXIF data, if the segment has any; 0 when they don't say, or are damaged. */
function readOrientation(segment: Uint8Array): number {
  if (latin1Text(segment, 0, 6) !== "Exif\0\0") return 0;
  const tiff = new DataView(segment.buffer, segment.byteOffset + 6, segment.length - 6);
  try {
    const littleEndian = tiff.getUint16(0) === 0x4949;
    if (tiff.getUint16(2, littleEndian) !== 42) return 0;
    const directory = tiff.getUint32(4, littleEndian);
    const count = tiff.getUint16(directory, littleEndian);
    for (let entry = directory + 2; entry < directory + 2 + count * 12; entry += 12) {
      if (tiff.getUint16(entry, littleEndian) !== orientationTag) continue;
      // The value is the one byte that is not 0, whatever the byte order and the size of the number.
      const bytes = [8, 9, 10, 11].map((at) => tiff.getUint8(entry + at));
      return bytes.find((byte) => byte !== 0) ?? 0;
    }
  } catch {
    // The directory lies outside the segment.
  }
  return 0;
}
