import { crc32, deflateSync } from "node:zlib";
import { makeNumbers } from "../numbers.ts";

type Rgb = readonly [red: number, green: number, blue: number];

/** What a photo is taken of. */
export interface LakeView {
  /** Photos with different seeds show different shores. */
  readonly seed: number;
  readonly sky: Rgb;
  readonly horizon: Rgb;
  readonly land: Rgb;
  /** Where the sun stands: a share of the width, and of the height above the water. */
  readonly sun: readonly [x: number, y: number];
}

const [width, height] = [600, 400];
const shore = 236;
const sunlight: Rgb = [255, 244, 214];
/** What years did to the print: its shadows turned pale and its lights yellow. */
const fog: Rgb = [34, 26, 24];
const fading: Rgb = [0.86, 0.84, 0.78];

/** A PNG file that shows hills and woods by a lake, with the faded colours and the grain of an old print. */
export function makeLakePhoto(view: LakeView): Uint8Array {
  const random = makeNumbers(view.seed);
  const pixels = new Float32Array(width * height * 3);
  drawLand(pixels, view, random);
  drawWater(pixels);
  return encodePng(developFilm(pixels, random));
}

function drawLand(pixels: Float32Array, view: LakeView, random: () => number): void {
  const { sky, horizon, land } = view;
  const [sunX, sunY] = [view.sun[0] * width, view.sun[1] * shore];
  // The farther away the hills, and the nearer to the water, the more haze.
  const layers = [
    { ridge: makeHills(84, 18, random), haze: 0.5, mist: 0.34 },
    { ridge: makeHills(53, 12, random), haze: 0.28, mist: 0.3 },
    { ridge: makeWood(random), haze: 0.04, mist: 0.1 },
  ];
  for (let y = 0; y < shore; y++) {
    const air = mix(sky, horizon, Math.min(1, y / (0.6 * shore)) ** 1.2);
    const colors = layers.map(({ haze, mist }) =>
      mix(land, horizon, haze + mist * (y / shore) ** 4),
    );
    for (let x = 0; x < width; x++) {
      const at = 3 * (y * width + x);
      const distance = Math.sqrt((x - sunX) ** 2 + (y - sunY) ** 2);
      const glow = 0.75 * Math.exp(-distance / 60) + Math.max(0, 13 - distance);
      paint(pixels, at, air, 1);
      paint(pixels, at, sunlight, glow);
      for (let layer = 0; layer < layers.length; layer++) {
        paint(pixels, at, colors[layer], y - layers[layer].ridge[x] + 0.5);
      }
    }
  }
}

/** What stands above the water, upside down, darker and broken by waves that grow towards the viewer. */
function drawWater(pixels: Float32Array): void {
  for (let y = shore; y < height; y++) {
    const near = (y - shore) / (height - shore);
    const swell =
      Math.sin(60 * Math.sqrt(near + 0.02)) + 0.6 * Math.sin(143 * Math.sqrt(near + 0.01));
    const mirrored = 2 * shore - 1 - y - 5 * near;
    for (let x = 0; x < width; x++) {
      const wave = swell * (1 + 9 * near) * (0.7 + 0.3 * Math.sin(x / (9 + 30 * near) + y));
      const row = Math.max(0, Math.min(shore - 1, Math.round(mirrored + wave)));
      const at = 3 * (y * width + x);
      const source = 3 * (row * width + x);
      for (let i = 0; i < 3; i++) pixels[at + i] = pixels[source + i] * (0.9 - 0.14 * near);
    }
  }
}

/** Lifts the shadows, darkens the corners and adds grain. */
function developFilm(pixels: Float32Array, random: () => number): Uint8Array {
  const result = new Uint8Array(pixels.length);
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const corner = (x / width - 0.5) ** 2 + (y / height - 0.5) ** 2;
      const grain = 7 * (random() + random() - 1);
      for (let i = 0; i < 3; i++) {
        const at = 3 * (y * width + x) + i;
        const value = fog[i] + pixels[at] * fading[i] * (1 - 0.42 * corner);
        result[at] = Math.max(0, Math.min(255, value + grain));
      }
    }
  }
  return result;
}

/** The upper edge of a range of hills, for every column of the photo. */
function makeHills(middle: number, range: number, random: () => number): Float32Array {
  const waves = [1, 2, 4, 9, 21].map((count) => [count, random() * 7, 1 / count ** 0.9]);
  return Float32Array.from({ length: width }, (_, x) => {
    const sum = waves.reduce(
      (total, [count, phase, size]) => total + size * Math.sin((x / width) * count * 5 + phase),
      0,
    );
    return shore - middle - range * sum;
  });
}

/** The upper edge of a wood of firs that comes down to the shore. */
function makeWood(random: () => number): Float32Array {
  const gap = 0.3 + 0.4 * random();
  const ridge = new Float32Array(width).fill(shore - 4);
  for (let tree = 0; tree < 230; tree++) {
    const middle = random() * width;
    const bank = Math.abs(middle / width - gap) * 1.9;
    const size = (10 + 62 * bank ** 1.6) * (0.7 + 0.5 * random());
    const half = 3 + size * 0.17;
    for (let x = Math.ceil(Math.max(0, middle - half)); x < Math.min(width, middle + half); x++) {
      const edge = size * (1 - Math.abs(x - middle) / half) ** 0.8;
      ridge[x] = Math.min(ridge[x], shore - 4 - edge);
    }
  }
  return ridge;
}

function mix(from: Rgb, to: Rgb, share: number): Rgb {
  const [red, green, blue] = from.map((value, i) => value + (to[i] - value) * share);
  return [red, green, blue];
}

/** Covers a pixel with a colour; a share of 1 or more hides what was there. */
function paint(pixels: Float32Array, at: number, color: Rgb, share: number): void {
  if (share <= 0) return;
  const cover = Math.min(1, share);
  for (let i = 0; i < 3; i++) pixels[at + i] += (color[i] - pixels[at + i]) * cover;
}

function encodePng(pixels: Uint8Array): Uint8Array {
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  header.set([8, 2], 8);
  const rowLength = 3 * width;
  const rows = Buffer.alloc((rowLength + 1) * height);
  for (let y = 0; y < height; y++) {
    rows.set(pixels.subarray(y * rowLength, (y + 1) * rowLength), y * (rowLength + 1) + 1);
  }
  const signature = Buffer.of(137, 80, 78, 71, 13, 10, 26, 10);
  const chunks = [
    makeChunk("IHDR", header),
    makeChunk("IDAT", deflateSync(rows)),
    makeChunk("IEND", Buffer.alloc(0)),
  ];
  return Buffer.concat([signature, ...chunks]);
}

function makeChunk(type: string, data: Buffer): Buffer {
  const chunk = Buffer.alloc(data.length + 12);
  chunk.writeUInt32BE(data.length, 0);
  chunk.write(type, 4, "latin1");
  chunk.set(data, 8);
  chunk.writeUInt32BE(crc32(chunk.subarray(4, -4)), data.length + 8);
  return chunk;
}
