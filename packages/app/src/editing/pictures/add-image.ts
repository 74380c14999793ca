import { pickPictures } from "@paperlon/platform";
import { whileAway } from "../../placements/while-away.ts";
import type { EditorTool } from "../editor/editor-tool.ts";
import { placePicture } from "./place-picture.ts";

export const addImage: EditorTool = {
  label: (tr) => tr.addImage,
  icon: "image",
  async start(editor) {
    const [file] = await whileAway(() => pickPictures({ isSingle: true }));
    if (!file) return;
    const picture = await createImageBitmap(file);
    const { width, height } = picture;
    picture.close();
    await placePicture(editor, addImage.label, { file, width, height });
  },
};
