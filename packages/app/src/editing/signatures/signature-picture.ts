import { toCss } from "../colors/color.ts";
import { SmoothLine } from "../strokes/smooth-line.ts";
import { lineWidth } from "../strokes/stroke.ts";
import { inkOf, type Signature } from "./signature.ts";

/** A signature as a picture that is transparent beside the lines. */
export interface SignaturePicture {
  /** A PNG. */
  readonly file: File;
  /** The size in which it was drawn. */
  readonly width: number;
  readonly height: number;
}

/** Pixels for each unit of the drawing. */
const sharpness = 3;

export async function drawPicture(signature: Signature): Promise<SignaturePicture> {
  const { strokes, area } = inkOf(signature);
  const [width, height] = [area.width, area.height].map((length) => Math.ceil(length * sharpness));
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext("2d")!;
  context.scale(sharpness, sharpness);
  context.translate(-area.x, -area.y);
  context.lineCap = context.lineJoin = "round";
  for (const stroke of strokes) {
    context.strokeStyle = toCss(stroke.color);
    context.lineWidth = lineWidth(stroke);
    context.stroke(new Path2D(new SmoothLine(stroke.points).toData()));
  }
  const image = await canvas.convertToBlob();
  const file = new File([image], "signature.png", image);
  return { file, width: width / sharpness, height: height / sharpness };
}
