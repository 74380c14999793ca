/*
 * Shows the file that a tool has made or changed, and lets the user go home, open it or share it.
 * Going home and opening both log an event first, then wait for an interstitial, and navigate only
 * after that. Sharing stays on this screen and turns the advertisements on resume off for as long
 * as it lasts.
 */
import { advertisements } from "@paperlon/platform";
import { AnalyticLogger } from "../../analytics/analytic-logger.ts";
import { events } from "../../analytics/app-event.ts";
import { useScreenView } from "../../analytics/use-screen-view.ts";
import { DeBouncer } from "../../documents/actions/de-bouncer.ts";
import { shareDocuments } from "../../documents/actions/document-actions.ts";
import { FileName } from "../../documents/rows/file-name.tsx";
import { FilePath } from "../../documents/rows/file-path.tsx";
import type { FileModel } from "../../documents/store/file-model.ts";
import { FileSystemManager } from "../../documents/store/file-system-manager.ts";
import { Button } from "../../elements/button.tsx";
import { IconButton } from "../../elements/icon-button.tsx";
import { Icon } from "../../elements/icons/icon.tsx";
import { BottomTabCubit } from "../../home/bottom-tab-cubit.ts";
import { useL10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { useBackGuard } from "../../navigation/route-context.ts";
import type { Routes } from "../../navigation/routes.ts";
import { registry } from "../../state/holders.ts";
import styles from "./file-success-screen.module.css";
import { SuccessPicture } from "./success-picture.tsx";

declare module "../../navigation/routes.ts" {
  interface Routes {
    FileSuccessRoute: {
      /** What was made or changed. */
      fileModel: FileModel;
      /**
       * Shown as it stands, so the caller passes a text that is translated already.
       */
      title: string;
    };
  }
}

/**
 * The handlers below read their events by these names. Sharing logs none here.
 */
const SuccessfullyEvent = events("SuccessfullyScreen", [
  "user_click_button_go_home",
  "user_click_button_open",
]);

/** Where every tool ends that makes or changes a file. */
export function FileSuccessScreen({ fileModel, title }: Routes["FileSuccessRoute"]) {
  useScreenView("FileSuccessScreen");
  const tr = useL10n();
  const { path } = fileModel.file;
  // The tool's screen is gone, so it is left by its buttons alone.
  useBackGuard(() => undefined);

  // The order matters: the event is logged even if the user leaves during the advertisement, and
  // the way home starts when that is over.
  const goHome = async () => {
    AnalyticLogger.logEventWithScreen(SuccessfullyEvent.user_click_button_go_home);
    await advertisements.showInterstitial("interSuccessfully");
    // The tab is set before the navigation, so that home appears with the documents already
    // chosen.
    registry.get(BottomTabCubit).update("document");
    appRouter.goHome();
  };
  const openFile = async () => {
    AnalyticLogger.logEventWithScreen(SuccessfullyEvent.user_click_button_open);
    await advertisements.showInterstitial("interSuccessfully");
    // The route below is the PDF viewer, so a file of another type goes no further.
    if (FileSystemManager.getTypeFile(path) !== "pdf") return;
    appRouter.pushAboveShell("ViewPdfRoute", { pdfFile: fileModel, fromReload: false });
  };
  const shareFile = () => {
    DeBouncer.run(() => {
      // Sharing can take the user to another app, and coming back should not bring up an
      // advertisement. The finally turns them on again after a failed or cancelled share too, as
      // they would otherwise stay off.
      advertisements.enableOnResume(false);
      shareDocuments([fileModel]).finally(() => advertisements.enableOnResume(true));
    });
  };
  // The path stands in a bdi element, so that names written from right to left do not change the
  // order of the icon and the text around them. The no-break space leaves a gap after the icon
  // where the line cannot break.
  return (
    <main className={styles.screen}>
      <header className={styles.bar}>
        <IconButton icon="home" label={tr.goHome} onClick={goHome} />
      </header>
      <div className={styles.result}>
        <h1>{title}</h1>
        <SuccessPicture />
        <FileName path={path} />
        <p className={styles.path}>
          <Icon name="folder" size={16} />
          {"\u00a0"}
          <bdi>
            <FilePath path={path} />
          </bdi>
        </p>
      </div>
      <footer className={styles.buttons}>
        <Button onClick={openFile}>{tr.open}</Button>
        <Button look="outlined" onClick={shareFile}>
          <span className={styles.share}>
            <Icon name="share" size={20} />
            {tr.share}
          </span>
        </Button>
      </footer>
    </main>
  );
}
