import { pickPictures } from "@paperlon/platform";
import { reportFailure } from "../../documents/actions/document-actions.ts";
import { logger } from "../../logger.ts";
import { whileAway } from "../../placements/while-away.ts";
import type { EditorTool } from "../editor/editor-tool.ts";
import { placePicture } from "./place-picture.ts";

export const addImage: EditorTool = {
  label: (tr) => tr.addImage,
  icon: "image",
  async start(editor) {
    const [file] = await whileAway(() => pickPictures({ isSingle: true }));
    if (!file) return;
    try {
      const picture = await createImageBitmap(file);
      const { width, height } = picture;
      picture.close();
      await placePicture(editor, addImage.label, { file, width, height });
    } catch (error) {
      logger.error("A picture was not placed", error);
      reportFailure([file.name], error);
    }
  },
};
