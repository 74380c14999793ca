// ISO/IEC 15948, 11: the chunks of a PNG file.

import { ByteBuffer } from "../../bytes.ts";
import { checkLimit } from "../../compression/decoded-bytes.ts";
import { PdfArgumentError } from "../../errors.ts";
import { maxDecodedBytes } from "../../limits.ts";
import {
  PdfArray,
  PdfDictionary,
  PdfName,
  type PdfStream,
  PdfString,
} from "../../primitives/index.ts";
import { ImageDecoder, setAlpha } from "./image-decoder.ts";
import { decodePixels, inflateRows, lookUpAlpha, type PngHeader } from "./png-pixels.ts";

const signatureLength = 8;
const headerLength = 13;
const checksumLength = 4;

/** What a pixel of each colour type is made of. */
const colorTypes: Record<number, { colors: number; hasAlpha: boolean; bitDepths: number[] }> = {
  0: { colors: 1, hasAlpha: false, bitDepths: [1, 2, 4, 8, 16] },
  2: { colors: 3, hasAlpha: false, bitDepths: [8, 16] },
  3: { colors: 1, hasAlpha: false, bitDepths: [1, 2, 4, 8] },
  4: { colors: 1, hasAlpha: true, bitDepths: [8, 16] },
  6: { colors: 3, hasAlpha: true, bitDepths: [8, 16] },
};
const paletteType = 3;

/**
 * Reads a PNG file. Documents know its way of coding, so its data go into them as they are where that is possible: not
 * when the picture is interlaced, has 16 bits a sample, or alpha among its colours.
 */
export class PngDecoder extends ImageDecoder {
  /**
   * Stays undefined until an IHDR of full length has been read; without it no image can be made.
   */
  #header: PngHeader | undefined;
  /**
   * Follows from the colour type in IHDR, not from the presence of a PLTE chunk.
   */
  #hasPalette = false;
  #palette: PdfArray | undefined;
  /** The alpha of the palette's first entries; all others are opaque. */
  #paletteAlpha: Uint8Array | undefined;
  /** The colour that stands for transparency: 16 bits for each sample. */
  #transparentColor: Uint8Array | undefined;
  /**
   * The data of all IDAT chunks, joined in file order, since together they form one zlib stream.
   */
  readonly #compressed: ByteBuffer;

  constructor(imageData: Uint8Array) {
    super(imageData, signatureLength);
    this.#compressed = new ByteBuffer(imageData.length);
    // A chunk needs eight bytes for its length and type. A file that stops without IEND just ends
    // the loop; missing pixel data comes to light in inflateRows.
    while (this.offset + 8 <= imageData.length) {
      const length = this.readUInt32();
      const type = this.readString();
      if (type === "IEND") break;
      this.#readChunk(type, imageData.subarray(this.offset, this.offset + length));
      // Skips the data and the checksum, which is not compared. An IHDR whose length field is at 8
      // has its data at 16, so the next chunk begins at 16 + 13 + 4 = 33.
      this.offset += length + checksumLength;
    }
  }

  getImageDictionary(): PdfStream {
    const header = this.#header;
    const palette = this.#palette;
    const paletteAlpha = this.#paletteAlpha;
    const transparentColor = this.#transparentColor;
    if (!header) throw new PdfArgumentError("Insufficient data", { code: "damaged" });
    if (this.#hasPalette && !palette) throw unsupported();
    const { bitDepth, colors, hasAlpha, interlaced } = header;
    // Up to eight pixels share a byte, and each gets one for its alpha.
    if (paletteAlpha) checkLimit(this.width * this.height, maxDecodedBytes);
    // Needed even where the stored data are used: it throws when the rows are too large or
    // incomplete, before an image is made.
    const rows = inflateRows(header, this.#compressed.view);

    const isDecoded = interlaced || bitDepth === 16 || hasAlpha;
    // Palette alpha needs the entry number of each pixel, so the rows are decoded for it even if
    // the image keeps the stored data. The transparent colour goes along only at 16 bits, because
    // the samples are cut to 8 bits and could no longer be compared exactly afterwards.
    const pixels =
      isDecoded || paletteAlpha
        ? decodePixels(header, rows, bitDepth === 16 ? transparentColor : undefined)
        : undefined;
    const image =
      pixels && isDecoded
        ? this.createImage(pixels.colors, Math.min(bitDepth, 8))
        : this.#createStoredImage(header);

    // A palette image gets no Decode array: its samples are entry numbers, and the range 0 to 1
    // would squeeze them into the first two entries.
    const colorSpace = colors === 3 ? "DeviceRGB" : "DeviceGray";
    if (palette) image.addItems("ColorSpace", palette);
    else if (isDecoded) image.setName("ColorSpace", colorSpace);
    else this.setColorSpace(image, colorSpace);

    const alpha =
      pixels && paletteAlpha ? lookUpAlpha(header, pixels.colors, paletteAlpha) : pixels?.alpha;
    if (alpha) {
      setAlpha(image, this, alpha);
    } else if (transparentColor) {
      // Reached only below 16 bits, where the image keeps its samples at full depth and the key
      // still matches them.
      image.setArray("Mask", getColorKey(transparentColor, bitDepth));
    }
    return image;
  }

  /** An image that has the file's own data. */
  #createStoredImage({ bitDepth, colors }: PngHeader): PdfStream {
    const image = this.createImage(this.#compressed.view, bitDepth);
    image.compress = false;
    image.setName("Filter", "FlateDecode");
    // The rows still carry their filter bytes, so a reader needs the row layout to undo them. Ten
    // RGB pixels of 8 bits make 30 bytes behind one filter byte.
    const parameters = new PdfDictionary();
    parameters.setNumber("Columns", this.width);
    parameters.setNumber("Colors", colors);
    parameters.setNumber("Predictor", 15);
    parameters.setNumber("BitsPerComponent", bitDepth);
    image.addItems("DecodeParms", parameters);
    return image;
  }

  /**
   * The order of chunks matters: PLTE and tRNS are ignored unless IHDR came before them. Unknown
   * types are skipped.
   */
  #readChunk(type: string, data: Uint8Array): void {
    if (type === "IHDR") this.#readHeader(data);
    else if (type === "PLTE") this.#readPalette(data);
    else if (type === "tRNS") this.#readTransparency(data);
    else if (type === "IDAT") this.#compressed.append(data);
  }

  #readHeader(data: Uint8Array): void {
    if (data.length < headerLength) return;
    // The chunk is a view into the file, hence the byte offset. DataView reads big-endian by
    // default, as PNG stores its numbers.
    const view = new DataView(data.buffer, data.byteOffset);
    this.width = view.getUint32(0);
    this.height = view.getUint32(4);
    const [bitDepth, colorType, , , interlace] = data.subarray(8);
    const type = colorTypes[colorType];
    if (!type?.bitDepths.includes(bitDepth) || this.width === 0 || this.height === 0) {
      throw unsupported();
    }
    this.bitsPerComponent = bitDepth;
    this.#hasPalette = colorType === paletteType;
    this.#header = {
      width: this.width,
      height: this.height,
      bitDepth,
      colors: type.colors,
      hasAlpha: type.hasAlpha,
      interlaced: interlace === 1,
    };
  }

  #readPalette(data: Uint8Array): void {
    // An incomplete last entry is dropped: 10 bytes give 3 entries, with 2 as the highest index.
    const count = Math.min(Math.floor(data.length / 3), 256);
    if (!this.#hasPalette || count === 0) return;
    this.#palette = new PdfArray([
      new PdfName("Indexed"),
      new PdfName("DeviceRGB"),
      count - 1,
      PdfString.fromBytes(data.slice(0, count * 3)),
    ]);
  }

  #readTransparency(data: Uint8Array): void {
    const header = this.#header;
    if (!header || header.hasAlpha) return;
    if (this.#hasPalette) {
      // With every entry opaque no mask is needed, and the rows need not be decoded for one.
      if (data.some((alpha) => alpha < 255)) this.#paletteAlpha = data.slice();
    } else if (data.length >= header.colors * 2) {
      // Each sample takes two bytes whatever the bit depth: 2 for grey, 6 for RGB.
      this.#transparentColor = data.slice(0, header.colors * 2);
    }
  }
}

function unsupported(): PdfArgumentError {
  return new PdfArgumentError("Invalid/Unsupported image stream", { code: "unsupported" });
}

/** The colour that is left out: its lowest and highest value for each sample. */
function getColorKey(color: Uint8Array, bitDepth: number): number[] {
  const key: number[] = [];
  for (let i = 0; i < color.length; i += 2) {
    // Keeps only the bits that a sample has. At depth 2 the bytes 0 and 3 give 3, and the key
    // becomes [3, 3].
    const value = ((color[i] << 8) | color[i + 1]) & ((1 << bitDepth) - 1);
    key.push(value, value);
  }
  return key;
}
