/** Writes a PNG file of any height. Its pixels come in strips from top to bottom, four bytes each. */
export async function encodePng(
  width: number,
  height: number,
  strips: AsyncIterable<Uint8ClampedArray>,
): Promise<Blob> {
  const header = new DataView(new ArrayBuffer(13));
  header.setUint32(0, width);
  header.setUint32(4, height);
  // Eight bits each for red, green and blue.
  header.setUint16(8, 0x0802);
  const parts = [signature, ...makeChunk("IHDR", new Uint8Array(header.buffer))];

  const { readable, writable } = new CompressionStream("deflate");
  const pack = async () => {
    const writer = writable.getWriter();
    for await (const pixels of strips) await writer.write(toRows(pixels, width));
    await writer.close();
  };
  const collect = async () => {
    const reader = readable.getReader();
    for (;;) {
      const { done, value } = await reader.read();
      if (done) return;
      parts.push(...makeChunk("IDAT", value));
    }
  };
  await Promise.all([pack(), collect()]);
  parts.push(...makeChunk("IEND", new Uint8Array()));
  return new Blob(parts, { type: "image/png" });
}

type Bytes = Uint8Array<ArrayBuffer>;

const signature: Bytes = Uint8Array.of(137, 80, 78, 71, 13, 10, 26, 10);

/** Makes rows as they are packed: each with its filter before it, and without alpha. */
function toRows(pixels: Uint8ClampedArray, width: number): Bytes {
  const rowCount = pixels.length / (width * 4);
  const rows = new Uint8Array(rowCount * (1 + width * 3));
  let [source, target] = [0, 0];
  for (let row = 0; row < rowCount; row++) {
    // No filter: text takes the least room as it is.
    target++;
    for (let x = 0; x < width; x++) {
      rows[target++] = pixels[source++];
      rows[target++] = pixels[source++];
      rows[target++] = pixels[source++];
      source++;
    }
  }
  return rows;
}

/** The parts of a chunk: its length, its type, its data and a checksum. */
function makeChunk(type: "IHDR" | "IDAT" | "IEND", data: Bytes): Bytes[] {
  const name = new TextEncoder().encode(type);
  const checksum = ~addToChecksum(addToChecksum(-1, name), data);
  return [toBytes(data.length), name, data, toBytes(checksum)];
}

function toBytes(value: number): Bytes {
  const view = new DataView(new ArrayBuffer(4));
  view.setInt32(0, value);
  return new Uint8Array(view.buffer);
}

/** What each byte adds to the checksum (CRC-32). */
const remainders = Int32Array.from({ length: 256 }, (_, byte) => {
  let remainder = byte;
  for (let bit = 0; bit < 8; bit++) {
    remainder = remainder & 1 ? (remainder >>> 1) ^ 0xedb88320 : remainder >>> 1;
  }
  return remainder;
});

function addToChecksum(checksum: number, data: Bytes): number {
  let sum = checksum;
  for (const byte of data) sum = remainders[(sum ^ byte) & 255] ^ (sum >>> 8);
  return sum;
}
