/*
 * Lets the user pick pictures, arrange them in a grid and turn them into one PDF. A cubit held for
 * the page owns the list: the add button and the tiles change it, and its order becomes the order
 * of the pages. Converting passes the files of the list as last drawn to a task, and follows its
 * progress so that a failure can be put down to the picture that was being read.
 */
import { pickPictures, TaskRunner } from "@paperlon/platform";
import { memo, useState } from "react";
import { useScreenView } from "../../analytics/use-screen-view.ts";
import { reportFailure } from "../../documents/actions/document-actions.ts";
import { CustomAppBar } from "../../elements/custom-app-bar.tsx";
import { IconButton } from "../../elements/icon-button.tsx";
import { Icon } from "../../elements/icons/icon.tsx";
import { ReorderableList } from "../../elements/reorderable-list.tsx";
import { explainOutage } from "../../l10n/failures.ts";
import { L10n, useL10n } from "../../l10n/l10n.ts";
import { usePageHolder } from "../../navigation/route-context.ts";
import { Advertisement } from "../../placements/advertisement.tsx";
import { whileAway } from "../../placements/while-away.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { makeNewFile } from "../../steps/result/make-new-file.ts";
import { useToolBack } from "../../steps/use-tool-back.ts";
import type { toolTasks } from "../tasks.ts";
import { ImagePickerCubit, type PickedImage } from "./image-picker-cubit.ts";
import styles from "./image-to-pdf-screen.module.css";
import { NoImages } from "./no-images.tsx";
import { RemoveButton } from "./remove-button.tsx";
import { tellUnreadable } from "./tell-unreadable.ts";

/**
 * Declaration merging adds the route to the shared table; it takes no parameters.
 */
declare module "../../navigation/routes.ts" {
  interface Routes {
    ImageToPdfRoute: object;
  }
}

/**
 * Just the type of the task table is imported, so names and arguments are checked here without
 * loading the code that does the work.
 */
const tasks = new TaskRunner<typeof toolTasks>();

/** Makes a PDF of pictures: the user picks them and puts them in order. */
export function ImageToPdfScreen() {
  useScreenView("ImageToPdfScreen");
  const tr = useL10n();
  const picker = usePageHolder(ImagePickerCubit);
  const images = useStateOf(picker);
  // Kept in this component alone, so the hint is back when the screen is mounted anew.
  const [isGuided, setGuided] = useState(true);
  useToolBack();
  return (
    <main className={styles.screen}>
      <CustomAppBar
        title={tr.imageToPdf}
        actions={
          images.length > 0 && (
            <button type="button" className={styles.convert} onClick={() => convert(images)}>
              {tr.convert(images.length)}
            </button>
          )
        }
      />
      {isGuided && (
        <div className={styles.guide} role="note">
          <Icon name="detail" size={20} />
          <p>{tr.youCanHold}</p>
          <IconButton icon="close" size={18} label={tr.close} onClick={() => setGuided(false)} />
        </div>
      )}
      <div className={styles.images}>
        {images.length > 0 ? (
          <ReorderableList
            items={images}
            keyOf={({ id }) => `${id}`}
            onReorder={(from, to) => picker.reorderImages(from, to)}
            grid={styles.grid}
          >
            {(image) => (
              <ImageTile image={image} position={images.indexOf(image) + 1} picker={picker} />
            )}
          </ReorderableList>
        ) : (
          <NoImages />
        )}
        <IconButton
          icon="add"
          label={tr.addImage}
          className={styles.add}
          onClick={() => pickImages(picker)}
        />
      </div>
      <Advertisement place="bannerAll" />
    </main>
  );
}

interface ImageTileProps {
  image: PickedImage;
  /**
   * Counts from 1, as the user does.
   */
  position: number;
  picker: ImagePickerCubit;
}

/**
 * Adding or removing pictures keeps the other `PickedImage` objects as they are, so `memo` skips
 * the tiles whose picture and position stay the same.
 */
const ImageTile = memo(function ImageTile({ image, position, picker }: ImageTileProps) {
  const tr = useL10n();
  const { file, address } = image;
  // Phones and cameras have kinds of their own that no browser reads.
  const refuse = () => {
    // Takes the picture out of the list, so that a later conversion doesn't stumble over a file
    // that couldn't even be shown.
    picker.removeImage(image);
    tellUnreadable(file);
  };
  return (
    <div className={styles.tile} data-row>
      <img src={address} alt={file.name} decoding="async" draggable={false} onError={refuse} />
      <span className={styles.position}>{position}</span>
      <RemoveButton
        label={`${tr.unSelect}: ${file.name}`}
        tabIndex={-1}
        onClick={() => picker.removeImage(image)}
      />
    </div>
  );
});

async function pickImages(picker: ImagePickerCubit): Promise<void> {
  // New pictures go behind those already there. A file picked again gets an id and an address of
  // its own, and so a second tile.
  picker.addListImage(await whileAway(() => pickPictures()));
}

function convert(picked: readonly PickedImage[]): void {
  const images = picked.map(({ file }) => file);
  // The task reports `index + 1` after each picture it has drawn, so this number is also the index
  // of the next one to be read.
  let readCount = 0;
  const onProgress = (count: number) => {
    readCount = count;
  };
  void makeNewFile({
    name: "image_to_pdf",
    make: (fileName) => tasks.run("convertImagesToPdf", { images, fileName }, { onProgress }),
    title: L10n.tr.convertPdfSuccess,
    onFailure(error) {
      // With three pictures and a count of 1, this is the second, which was in hand when the task
      // failed. With a count of 3 it is undefined: all were read, and what failed came after that.
      const unread = images.at(readCount);
      // An outage is no fault of the picture in hand, so it is reported for the whole set instead.
      if (unread && !explainOutage(error)) {
        tellUnreadable(unread);
      } else {
        reportFailure(
          images.map(({ name }) => name),
          error,
        );
      }
    },
    isAbove: true,
  });
}
