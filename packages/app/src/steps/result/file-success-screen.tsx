/*
 * Shows the outcome of a tool and offers the ways on from it. The route carries either a file or
 * pictures, and the presence of `pictures` decides which view is drawn, what back does and whether
 * leaving needs a question. The two views share the description and the share button. They differ
 * in what is at stake: a file already exists, whereas pictures count as kept only once they are
 * saved or shared.
 */
import { type ReactNode, useRef } from "react";
import { AnalyticLogger } from "../../analytics/analytic-logger.ts";
import { events } from "../../analytics/app-event.ts";
import { useScreenView } from "../../analytics/use-screen-view.ts";
import { DeBouncer } from "../../documents/actions/de-bouncer.ts";
import { shareDocuments } from "../../documents/actions/document-actions.ts";
import { FileName } from "../../documents/rows/file-name.tsx";
import { FilePath } from "../../documents/rows/file-path.tsx";
import type { FileModel } from "../../documents/store/file-model.ts";
import { isPdf } from "../../documents/store/file-system-type.ts";
import { findPassword } from "../../documents/store/known-passwords.ts";
import { Button } from "../../elements/button.tsx";
import { DialogWidget } from "../../elements/dialog-widget.tsx";
import { IconButton } from "../../elements/icon-button.tsx";
import { Icon } from "../../elements/icons/icon.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { goToDocuments } from "../../navigation/go-to-documents.ts";
import { useBackGuard } from "../../navigation/route-context.ts";
import type { Routes } from "../../navigation/routes.ts";
import { Advertisement } from "../../placements/advertisement.tsx";
import { placements } from "../../placements/placements.ts";
import styles from "./file-success-screen.module.css";
import { type ResultPictures, saveToAlbum, sharePictures } from "./result-pictures.ts";
import { SuccessPicture } from "./success-picture.tsx";

/**
 * Merges this screen's parameters into the shared `Routes` type, so they are declared beside the
 * screen that reads them. The intersection with a union asks for a title and one of the two
 * results.
 */
declare module "../../navigation/routes.ts" {
  interface Routes {
    FileSuccessRoute: {
      title: string;
      /** The tool's screen is still below, and back leads there. */
      isAbove?: boolean;
    } & (FileResult | PictureResult);
  }
}

interface FileResult {
  /** What was made or changed. */
  fileModel: FileModel;
  /** The assistant has written it. */
  aiSuccess?: boolean;
}

/**
 * The key `pictures` itself tells this result from a file, through `in` checks. A `FileResult`
 * that carried the same key, even undefined, would be drawn as pictures.
 */
interface PictureResult {
  pictures: ResultPictures;
}

const SuccessfullyEvent = events("SuccessfullyScreen", [
  "user_click_button_go_home",
  "user_click_button_open",
]);

/** Where every tool ends that makes or changes a file, or pictures. */
export function FileSuccessScreen(result: Routes["FileSuccessRoute"]) {
  useScreenView("FileSuccessScreen");
  const tr = useL10n();
  const { isAbove = false } = result;
  // Where the tool's screen is gone, this one is left by its buttons alone. Pictures would be lost.
  const stay = "pictures" in result ? () => undefined : "ignored";
  useBackGuard(isAbove ? undefined : stay);

  // A ref is enough, because the value is read only on leaving and nothing drawn depends on it. It
  // starts true for a file and false for pictures.
  const isKept = useRef(!("pictures" in result));
  const leave = async () => {
    // Logged ahead of the question below, so a tap counts even if the user then stays.
    AnalyticLogger.logEventWithScreen(SuccessfullyEvent.user_click_button_go_home);
    // The question comes before the placement, so someone who decides to stay isn't shown it.
    if (!isKept.current && !(await DialogWidget.confirmDiscard())) return;
    await placements.show("interSuccessfully");
    goToDocuments();
  };
  return (
    <main className={styles.screen}>
      <header className={styles.bar}>
        <IconButton icon="home" label={tr.goHome} onClick={leave} />
      </header>
      {"pictures" in result ? (
        <PictureResultView
          {...result}
          onShared={() => {
            isKept.current = true;
          }}
        />
      ) : (
        <FileResultView {...result} />
      )}
      <Advertisement place="nativeSuccessfully" />
    </main>
  );
}

function FileResultView({ title, fileModel, aiSuccess }: FileResult & { title: string }) {
  const tr = useL10n();
  const { path } = fileModel.file;
  // The password is looked up at the tap rather than when the screen is drawn, so the viewer gets
  // what is known by then.
  const openFile = async () => {
    AnalyticLogger.logEventWithScreen(SuccessfullyEvent.user_click_button_open);
    await placements.show("interSuccessfully");
    if (!isPdf(fileModel)) return;
    // What was edited is still open below.
    appRouter.pushAboveShell("ViewPdfRoute", { pdfFile: fileModel, password: findPassword(path) });
  };
  return (
    <>
      <Description title={title} aiSuccess={aiSuccess}>
        <FileName path={path} />
        <p className={styles.path}>
          <Icon name="folder" size={16} />
          {"\u00a0"}
          <bdi>
            <FilePath path={path} />
          </bdi>
        </p>
      </Description>
      <footer className={styles.buttons}>
        <Button onClick={openFile}>{tr.open}</Button>
        <ShareButton share={() => shareDocuments([fileModel])} />
      </footer>
    </>
  );
}

/**
 * The screen above owns the note of whether the pictures are kept; this view only reports a share
 * through `onShared`.
 */
interface PictureResultViewProps extends PictureResult {
  title: string;
  onShared: () => void;
}

function PictureResultView({ title, pictures, onShared }: PictureResultViewProps) {
  const tr = useL10n();
  // Picks the wording: 4 pictures use the plural text, 1 the singular.
  const { length } = pictures.images;
  const save = async () => {
    // Saved pictures need no question, so this goes straight to the documents without passing
    // through `leave`. If saving reports no success, the screen stays and the user can try again.
    if (await saveToAlbum(pictures)) goToDocuments();
  };
  const share = async () => {
    // Only a share that reports success marks the pictures as kept. After any other answer the
    // home button still asks before discarding them.
    if (await sharePictures(pictures)) onShared();
  };
  return (
    <>
      <Description title={title}>
        <p>{length > 1 ? tr.imagesExported(length) : tr.imageExported(length)}</p>
      </Description>
      <footer className={styles.buttons}>
        <Button icon="download" onClick={save}>
          {tr.saveToAlbum}
        </Button>
        <ShareButton share={share} />
      </footer>
    </>
  );
}

interface DescriptionProps {
  title: string;
  aiSuccess?: boolean | undefined;
  children: ReactNode;
}

/**
 * `aiSuccess` does nothing but choose the variant of the picture. Picture results don't pass it
 * and so get false.
 */
function Description({ title, aiSuccess = false, children }: DescriptionProps) {
  return (
    <div className={styles.result}>
      <h1>{title}</h1>
      <SuccessPicture isDownload={aiSuccess} />
      {children}
    </div>
  );
}

/**
 * `share` is handed to `DeBouncer` as a function, not called here, so both kinds of result start
 * sharing through the same gate.
 */
function ShareButton({ share }: { share: () => Promise<void> }) {
  const tr = useL10n();
  return (
    <Button look="outlined" icon="share" onClick={() => DeBouncer.run(share)}>
      {tr.share}
    </Button>
  );
}
