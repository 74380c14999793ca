/*
 * Offers the tool that lets people pick one picture, copies and measures it, and hands it to
 * `placePicture`.
 */
import { copyPicture, pickPictures } from "@paperlon/platform";
import { LoadingOverlay } from "../../elements/loading-overlay.tsx";
import { showToast } from "../../elements/toast.tsx";
import { L10n } from "../../l10n/l10n.ts";
import { whileAway } from "../../placements/while-away.ts";
import type { EditorTool } from "../editor/editor-tool.ts";
import { type Picture, placePicture } from "./place-picture.ts";

export const addImage: EditorTool = {
  label: (tr) => tr.addImage,
  icon: "image",
  async start(editor) {
    // Nothing picked leaves `file` undefined, and the tool ends without a word.
    const [file] = await whileAway(() => pickPictures({ isSingle: true, isAnyKind: true }));
    if (!file) return;
    // A save meanwhile would leave it out.
    const picture = await LoadingOverlay.during(
      () => read(file),
      () => showToast(L10n.tr.unreadableText),
      { isLate: true },
    );
    if (picture) await placePicture(editor, addImage.label, picture);
  },
};

async function read(file: File): Promise<Picture> {
  // A file that cannot be decoded rejects here, within the overlay's task.
  const copy = await copyPicture(file);
  const picture = await createImageBitmap(copy);
  const { width, height } = picture;
  // Decoded only for its size. The size is read first, since a closed bitmap reports 0 by 0.
  picture.close();
  return { file: copy, width, height };
}
