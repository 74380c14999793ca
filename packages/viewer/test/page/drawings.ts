/*
 * Makes the sample drawings that the test page adds to a document by name: texts, pictures and a
 * stroke, all on page 1. The pictures are painted on a canvas at run time.
 */
import { Drawing, type DrawingLook } from "@paperlon/viewer";

const standing = { angle: 0, opacity: 1, position: { x: 150, y: 200 } };
export const text = {
  ...standing,
  type: "text",
  font: "helvetica",
  fontSize: 24,
  color: "#0000ff",
  alignment: "left",
} as const;

/** Two colours side by side above two others, in a width of three and a height of two. */
async function makePicture(type: string): Promise<Blob> {
  const canvas = new OffscreenCanvas(600, 400);
  const context = canvas.getContext("2d")!;
  // The index gives column and row: 3 falls at x = 300, y = 200, the lower right.
  ["#f00", "#0a0", "#00f", "#fc0"].forEach((color, index) => {
    context.fillStyle = color;
    context.fillRect((index % 2) * 300, Math.floor(index / 2) * 200, 300, 200);
  });
  return canvas.convertToBlob({ type, quality: 1 });
}

export async function createDrawing(kind: string): Promise<Drawing> {
  // 120 by 80 keeps the 3:2 shape of the 600 by 400 pixels.
  const picture = {
    ...standing,
    type: "picture",
    file: await makePicture("image/jpeg"),
    width: 120,
    height: 80,
  } as const;
  // All looks are built on each call, whichever is asked for. The stroke's last part is only 0.01
  // long, practically a dot.
  const looks: Record<string, DrawingLook> = {
    text: { ...text, text: "5 June (Oslo)" },
    lines: {
      ...text,
      text: "AVAST! Office fjords find all that wraps",
      maxWidth: 130,
      alignment: "center",
    },
    watermark: {
      ...text,
      text: "Draft copy",
      font: "timesRoman",
      fontSize: 28,
      angle: -40,
      opacity: 0.5,
    },
    picture,
    "turned picture": {
      ...picture,
      file: await makePicture("image/webp"),
      angle: 25,
      opacity: 0.5,
    },
    stroke: {
      type: "stroke",
      path: "M40 60L100 200C120 250 150 250 200 100L100 120M250 50L250 50.01",
      color: "#d02000",
      lineWidth: 12,
      opacity: 0.5,
    },
  };
  return new Drawing(1, looks[kind]);
}
