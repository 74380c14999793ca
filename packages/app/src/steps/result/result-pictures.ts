import { reportFailure } from "../../documents/actions/document-actions.ts";
import { ShareUtil } from "../../documents/actions/share-util.ts";
import { FilePathManager } from "../../documents/store/file-path-manager.ts";
import { countSteps } from "../../elements/count-steps.tsx";
import { ToastUtil } from "../../elements/toast.tsx";
import { L10n } from "../../l10n/l10n.ts";
import { logger } from "../../logger.ts";

/** Pictures of pages as a tool has made them. Nothing keeps them until the user does. */
export interface ResultPictures {
  /** PNG files. */
  readonly images: readonly Blob[];
  /** The only one shows several pages, one below the other. */
  readonly isLong: boolean;
}

/**
 * Puts the pictures into the gallery, and says how many, or which one could not be kept. True when all
 * are there and the user has waited for them.
 */
export async function saveToAlbum({ images, isLong }: ResultPictures): Promise<boolean> {
  const time = Date.now();
  const names = images.map((_, index) =>
    isLong ? `longImagePdf_${time}.png` : `img_${time}_${index}.png`,
  );
  let saved = 0;
  let isDone: boolean | undefined;
  try {
    isDone = await countSteps(images.length, async ({ signal, onProgress }) => {
      for (const [index, name] of names.entries()) {
        await FilePathManager.saveLocalImage(images[index], name);
        saved = index + 1;
        onProgress(saved);
        signal.throwIfAborted();
      }
      return true;
    });
  } catch (error) {
    logger.error("A picture was not kept", error);
    reportFailure([names[saved]], error);
    return false;
  }
  ToastUtil.showMess(L10n.tr.imagesSaved(saved));
  return isDone ?? false;
}

/** True when somebody has them now. */
export async function sharePictures({ images }: ResultPictures): Promise<boolean> {
  const names = images.map((_, index) => `shared_image_${index}.png`);
  try {
    return await ShareUtil.share(
      images.map((image, index) => async () => new File([image], names[index], image)),
    );
  } catch (error) {
    logger.error("Sharing failed", error);
    reportFailure(names, error);
    return false;
  }
}
