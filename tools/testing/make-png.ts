import { crc32, deflateSync } from "node:zlib";

export interface Picture {
  width: number;
  height: number;
  bitDepth: number;
  colorType: number;
  interlaced?: boolean;
  /** Every sample of every pixel, row by row. */
  samples: number[];
  /** Chunks between the header and the picture's data. */
  chunks?: [type: string, data: number[]][];
}

const samplesPerPixel: Record<number, number> = { 0: 1, 2: 3, 3: 1, 4: 2, 6: 4 };
const passes = [
  [0, 0, 8, 8],
  [4, 0, 8, 8],
  [0, 4, 4, 8],
  [2, 0, 4, 4],
  [0, 2, 2, 4],
  [1, 0, 2, 2],
  [0, 1, 1, 2],
];

/** A picture with samples of all values, the same at every run. */
export function makePicture(colorType: number, bitDepth: number, interlaced = false): Picture {
  const [width, height] = [13, 11];
  let state = colorType * 100 + bitDepth;
  const samples = Array.from({ length: width * height * samplesPerPixel[colorType] }, () => {
    state = (Math.imul(state, 1103515245) + 12345) >>> 0;
    return (state >>> 12) & (2 ** bitDepth - 1);
  });
  return { width, height, bitDepth, colorType, interlaced, samples };
}

/** Samples packed into rows as picture formats and documents have them. */
export function packRows(samples: number[], rowCount: number, bitDepth: number): Buffer[] {
  const perRow = samples.length / rowCount;
  return Array.from({ length: rowCount }, (_, y) => {
    const row = Buffer.alloc(Math.ceil((perRow * bitDepth) / 8));
    samples.slice(y * perRow, (y + 1) * perRow).forEach((sample, i) => {
      if (bitDepth === 16) row.writeUInt16BE(sample, i * 2);
      else row[(i * bitDepth) >> 3] |= sample << (8 - bitDepth - ((i * bitDepth) & 7));
    });
    return row;
  });
}

/** A PNG file whose rows take turns with the filters. */
export function makePng(picture: Picture): Uint8Array {
  const { width, height, bitDepth, colorType, interlaced = false, samples, chunks = [] } = picture;
  const perPixel = samplesPerPixel[colorType];
  const pixelLength = Math.max(1, (perPixel * bitDepth) >> 3);
  const data: Buffer[] = [];
  for (const [x0, y0, stepX, stepY] of interlaced ? passes : [[0, 0, 1, 1]]) {
    const part: number[] = [];
    let rowCount = 0;
    for (let y = y0; x0 < width && y < height; y += stepY, rowCount++) {
      for (let x = x0; x < width; x += stepX) {
        const at = (y * width + x) * perPixel;
        part.push(...samples.slice(at, at + perPixel));
      }
    }
    const rows = packRows(part, rowCount, bitDepth);
    rows.forEach((row, y) => {
      data.push(filterRow(y % 5, row, rows[y - 1] ?? Buffer.alloc(row.length), pixelLength));
    });
  }
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  header.set([bitDepth, colorType, 0, 0, interlaced ? 1 : 0], 8);
  const compressed = deflateSync(Buffer.concat(data));
  const middle = compressed.length >> 1;
  return Buffer.concat([
    Buffer.of(137, 80, 78, 71, 13, 10, 26, 10),
    makeChunk("IHDR", header),
    ...chunks.map(([type, bytes]) => makeChunk(type, Buffer.from(bytes))),
    makeChunk("IDAT", compressed.subarray(0, middle)),
    makeChunk("IDAT", compressed.subarray(middle)),
    makeChunk("IEND", Buffer.alloc(0)),
  ]);
}

function makeChunk(type: string, data: Buffer): Buffer {
  const chunk = Buffer.alloc(data.length + 12);
  chunk.writeUInt32BE(data.length, 0);
  chunk.write(type, 4, "latin1");
  chunk.set(data, 8);
  chunk.writeUInt32BE(crc32(chunk.subarray(4, -4)), data.length + 8);
  return chunk;
}

function filterRow(filter: number, row: Buffer, above: Buffer, pixelLength: number): Buffer {
  const filtered = Buffer.alloc(row.length + 1);
  filtered[0] = filter;
  row.forEach((value, i) => {
    const left = row[i - pixelLength] ?? 0;
    const up = above[i];
    const upperLeft = above[i - pixelLength] ?? 0;
    const estimate = left + up - upperLeft;
    const nearest = [left, up, upperLeft].reduce((best, next) =>
      Math.abs(estimate - next) < Math.abs(estimate - best) ? next : best,
    );
    const predicted = [0, left, up, (left + up) >> 1, nearest][filter];
    filtered[i + 1] = value - predicted;
  });
  return filtered;
}
