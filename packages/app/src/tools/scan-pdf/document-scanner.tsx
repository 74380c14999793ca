/*
 * Collects photos of paper in a bottom sheet, up to a page limit, and ends with the path of a PDF
 * made from them. The photos live in a picker that is held for this page, and the PDF keeps one
 * path from the opening of the scanner on. Each change of the photos writes the PDF anew in the
 * background; finishing writes it once more and waits for that before the sheet closes. Discarding
 * removes the PDF and completes with nothing.
 */
import { copyPicture, type OwnPath, pickPictures } from "@paperlon/platform";
import { useState } from "react";
import { Heading } from "react-aria-components";
import { reportFailure } from "../../documents/actions/document-actions.ts";
import headings from "../../documents/sheets/sheet-heading.module.css";
import { BottomSheet } from "../../elements/bottom-sheet.tsx";
import { Button, ButtonRow } from "../../elements/button.tsx";
import { LoadingOverlay } from "../../elements/loading-overlay.tsx";
import { useDiscardGuard } from "../../elements/use-discard-guard.ts";
import { useL10n } from "../../l10n/l10n.ts";
import { logger } from "../../logger.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { usePageHolder } from "../../navigation/route-context.ts";
import { whileAway } from "../../placements/while-away.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { ImagePickerCubit, type PickedImage } from "../image-to-pdf/image-picker-cubit.ts";
import { RemoveButton } from "../image-to-pdf/remove-button.tsx";
import { tellUnreadable } from "../image-to-pdf/tell-unreadable.ts";
import styles from "./document-scanner.module.css";
import { createScanPath, keepScan } from "./kept-scans.ts";

/**
 * Whoever receives this has to remove the file at pdfUri once it is stored or no longer wanted.
 */
export interface ScannedDocument {
  /** Where the scan lies until somebody has stored it. */
  readonly pdfUri: OwnPath;
}

/** Lets the user photograph paper, a page at a time. Completes with nothing when the user gives up. */
export function getScannedDocument(pageLimit: number): Promise<ScannedDocument | undefined> {
  // The promise completes when the scanner calls close: with a scan from finish, or without one
  // after discarding.
  return appRouter.show<ScannedDocument>((close) => (
    <DocumentScanner pageLimit={pageLimit} close={close} />
  ));
}

interface DocumentScannerProps {
  pageLimit: number;
  close: (scan?: ScannedDocument) => void;
}

function DocumentScanner({ pageLimit, close }: DocumentScannerProps) {
  const tr = useL10n();
  const picker = usePageHolder(ImagePickerCubit);
  const photos = useStateOf(picker);
  // With a limit of 4 and 3 photos, one place is left and one empty tile is drawn. At 0 the
  // buttons for adding go away.
  const room = pageLimit - photos.length;
  // createScanPath is passed, not called, so it runs for the first render only. A new path for
  // each render would spread one scan over several files.
  const [pdfUri] = useState(createScanPath);
  /** Phones may end the page while their camera is open. */
  const keep = (images = picker.state) => {
    // The images come from picker.state by default, because photos still holds what the last
    // render saw. Calls in quick succession are queued, so the last one decides what the file
    // holds. A failure is only logged, as finish writes the scan again and reports its own.
    keepScan(pdfUri, images).catch((error) => logger.error("A scan was not kept", error));
  };
  const hasPhotos = photos.length > 0;
  // Nobody else may have the photos that were taken here.
  useDiscardGuard(hasPhotos, () => {
    // An empty list makes keepScan remove the file. Otherwise the discarded scan would lie there
    // as one that was left behind.
    keep([]);
    close();
  });

  const add = async (isPhoto: boolean) => {
    const picked = await whileAway(() => pickPictures({ isPhoto }));
    if (picked.length === 0) return;
    // Counts from picker.state, which is current after the wait. With 3 of 4 pages taken and 5
    // pictures picked, the first one is used and the rest are dropped.
    const chosen = picked.slice(0, pageLimit - picker.state.length);
    const names = chosen.map(({ name }) => name);
    // Who was done before they are there would lose them.
    const copies = await LoadingOverlay.during(
      () => Promise.all(chosen.map(copyPicture)),
      (error) => reportFailure(names, error),
      { isLate: true },
    );
    // One picture that cannot be copied fails the whole Promise.all, so either all chosen pictures
    // are added or none.
    if (!copies) return;
    picker.addListImage(copies);
    // Has to follow the change of the picker, whose state it reads.
    keep();
  };
  const remove = (photo: PickedImage) => {
    picker.removeImage(photo);
    keep();
  };
  // With it none of the others would be kept.
  const refuse = (photo: PickedImage) => {
    remove(photo);
    tellUnreadable(photo.file);
  };
  const finish = async () => {
    // The button only looks faint without photos and can still be clicked.
    if (!hasPhotos) return;
    const names = photos.map(({ file }) => file.name);
    const scan = await LoadingOverlay.during(
      async () => {
        // Awaited, unlike in keep: the path may be handed on only when the PDF holds all the
        // photos shown. The queue puts this write behind those still under way.
        await keepScan(pdfUri, photos);
        return { pdfUri };
      },
      (error) => reportFailure(names, error),
    );
    // After a failure the sheet stays open with its photos, so the user can try again.
    if (scan) close(scan);
  };
  const button = (
    <div className={styles.footer}>
      <Button look={hasPhotos ? "filled" : "faint"} onClick={finish}>
        {tr.done}
      </Button>
    </div>
  );
  // The keys of empty tiles count on from the photos: one photo of four leaves empty-1 to empty-3.
  // The next photo takes away empty-1, and the other tiles keep their keys.
  return (
    <BottomSheet footer={button}>
      <Heading slot="title" className={headings.heading}>
        {tr.scanPDF} ({photos.length}/{pageLimit})
      </Heading>
      <div className={styles.scanner}>
        <ol className={styles.pages}>
          {photos.map((photo, index) => (
            <li key={photo.id}>
              <img
                src={photo.address}
                alt={`${tr.page} ${index + 1}`}
                draggable={false}
                onError={() => refuse(photo)}
              />
              <RemoveButton
                label={`${tr.delete}: ${tr.page} ${index + 1}`}
                onClick={() => remove(photo)}
              />
            </li>
          ))}
          {Array.from({ length: room }, (_, index) => (
            <li key={`empty-${index + photos.length}`} />
          ))}
        </ol>
        {room > 0 && (
          <ButtonRow>
            <Button look="outlined" icon="camera" data-camera onClick={() => add(true)}>
              {tr.takePhoto}
            </Button>
            <Button look="outlined" icon="image" onClick={() => add(false)}>
              {tr.addImage}
            </Button>
          </ButtonRow>
        )}
      </div>
    </BottomSheet>
  );
}
