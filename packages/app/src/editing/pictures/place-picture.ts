import type { DrawnPicture } from "@paperlon/viewer";
import type { Editor, PlacedKind } from "../editor/editor.ts";

export interface Picture {
  readonly file: Blob;
  readonly width: number;
  readonly height: number;
}

/** How long a new picture's longer side is, in pixels on the screen. */
const firstSize = 100;

/** Adds a picture to the page that is seen, in its own proportions. */
export async function placePicture(
  editor: Editor,
  title: PlacedKind["title"],
  { file, width, height }: Picture,
): Promise<void> {
  const kind: PlacedKind<DrawnPicture> = { title, sizes: [50, 400] };
  const drawing = await editor.place(kind, ({ scale }) => {
    const factor = firstSize / Math.max(width, height) / scale;
    return {
      type: "picture",
      file,
      width: width * factor,
      height: height * factor,
      position: { x: 0, y: 0 },
      angle: 0,
      opacity: 1,
    };
  });
  if (drawing) editor.controller.addDrawing(drawing);
}
