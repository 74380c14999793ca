import { copyPicture, pickPictures } from "@paperlon/platform";
import { LoadingOverlay } from "../../elements/loading-overlay.tsx";
import { showToast } from "../../elements/toast.tsx";
import { L10n } from "../../l10n/l10n.ts";
import { logger } from "../../logger.ts";
import { whileAway } from "../../placements/while-away.ts";
import type { EditorTool } from "../editor/editor-tool.ts";
import { type Picture, placePicture } from "./place-picture.ts";

export const addImage: EditorTool = {
  label: (tr) => tr.addImage,
  icon: "image",
  async start(editor) {
    const [file] = await whileAway(() => pickPictures({ isSingle: true, isAnyKind: true }));
    if (!file) return;
    // A save meanwhile would leave it out.
    LoadingOverlay.show();
    const picture = await read(file);
    LoadingOverlay.hide();
    if (picture) await placePicture(editor, addImage.label, picture);
    else showToast(L10n.tr.unreadableText);
  },
};

/** Undefined for what is no picture. */
async function read(file: File): Promise<Picture | undefined> {
  try {
    const copy = await copyPicture(file);
    const picture = await createImageBitmap(copy);
    const { width, height } = picture;
    picture.close();
    return { file: copy, width, height };
  } catch (error) {
    logger.error("A picture can't be read", error);
    return undefined;
  }
}
