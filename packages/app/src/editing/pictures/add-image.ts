import { pickPictures } from "@paperlon/platform";
import { forgetFailure, showToast } from "../../elements/toast.tsx";
import { L10n } from "../../l10n/l10n.ts";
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
    forgetFailure();
    const size = await measure(file);
    if (size) await placePicture(editor, addImage.label, { file, ...size });
    else showToast(L10n.tr.unreadableText);
  },
};

/** Undefined for what is no picture. */
async function measure(file: File): Promise<{ width: number; height: number } | undefined> {
  try {
    const picture = await createImageBitmap(file);
    const { width, height } = picture;
    picture.close();
    return { width, height };
  } catch (error) {
    logger.error("A picture can't be read", error);
    return undefined;
  }
}
