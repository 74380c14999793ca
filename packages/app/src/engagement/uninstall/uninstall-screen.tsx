/*
 * Leads people who are about to uninstall through two steps on one route. The first names common
 * problems and offers something against each; the second asks for a reason. `isLeaving` alone
 * decides which page and which footer buttons show, and where the arrow in the bar leads. Nothing
 * here removes the application: the last button only logs an event and opens a dialog with text.
 */
import { analytics } from "@paperlon/platform";
import { type ReactNode, useEffect, useState } from "react";
import { useScreenView } from "../../analytics/use-screen-view.ts";
import { StoragePermissionCubit } from "../../documents/permission/storage-permission-cubit.ts";
import { reloadDocuments } from "../../documents/store/scans.ts";
import { Button } from "../../elements/button.tsx";
import { Choice } from "../../elements/choice.tsx";
import { CustomAppBar } from "../../elements/custom-app-bar.tsx";
import { showErrorDialog } from "../../elements/error-dialog.tsx";
import { IconButton } from "../../elements/icon-button.tsx";
import { F } from "../../flavor.ts";
import { useL10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { goToDocuments } from "../../navigation/go-to-documents.ts";
import { useBackGuard } from "../../navigation/route-context.ts";
import { Advertisement } from "../../placements/advertisement.tsx";
import { placements } from "../../placements/placements.ts";
import { registry } from "../../state/holders.ts";
import { HiddenFilePicture, UnreadableFilePicture } from "./problem-pictures.tsx";
import styles from "./uninstall-screen.module.css";

/**
 * Declaration merging adds this route's name to the shared `Routes` type, so the module that
 * declares it needn't know this screen.
 */
declare module "../../navigation/routes.ts" {
  interface Routes {
    UninstallRoute: object;
  }
}

/** Helps with what makes people leave, asks why they do, and says how. */
export function UninstallScreen() {
  useScreenView("UninstallScreen");
  const tr = useL10n();
  const [isLeaving, setLeaving] = useState(false);
  // What `show` returns becomes the effect's cleanup, which React runs before the next change of
  // step and when the screen goes.
  useEffect(() => appRouter.taps.show(isLeaving), [isLeaving]);
  // Whoever comes here by a shortcut has no page to go back to.
  useBackGuard(() => appRouter.goHome());

  const goOn = async () => {
    // The second step and its event wait until this has settled, so the page doesn't change before
    // then.
    await placements.show("interUninstall");
    setLeaving(true);
    analytics.logEvent("tap_uninstall_1");
  };
  const explain = () => {
    analytics.logEvent("tap_uninstall_2");
    void showErrorDialog(tr.uninstall, tr.uninstallText);
  };
  // The arrow goes back one step at a time, whereas the back guard above leads home from either
  // step.
  const goBack = () => (isLeaving ? setLeaving(false) : appRouter.goHome());
  return (
    <main className={styles.screen}>
      <CustomAppBar leading={<IconButton icon="arrowBack" label={tr.back} onClick={goBack} />} />
      {isLeaving ? <ReasonPage /> : <ProblemPage />}
      <footer className={styles.answers}>
        {isLeaving ? (
          <>
            <Button onClick={explain}>{tr.stillWantToUninstall}</Button>
            <Button look="outlined" onClick={() => appRouter.goHome()}>
              {tr.cancel}
            </Button>
          </>
        ) : (
          <>
            <Button onClick={() => appRouter.goHome()}>{tr.dontUninstallYet}</Button>
            <Button look="outlined" onClick={goOn}>
              {tr.stillWantToUninstall}
            </Button>
          </>
        )}
      </footer>
    </main>
  );
}

function ProblemPage() {
  const tr = useL10n();
  const lookAgain = async () => {
    // Has to be read before the wait. Read afterwards, it would equal the top in the comparison
    // below, whatever page had opened meanwhile.
    const asking = appRouter.top;
    const permission = registry.get(StoragePermissionCubit);
    await permission.check();
    // Who is impatient may be reading one by now.
    if (!permission.state || appRouter.top !== asking) return;
    // The reload is started but not awaited, so going to the documents doesn't depend on how long
    // it takes.
    void reloadDocuments();
    goToDocuments();
  };
  return (
    <div className={styles.page}>
      <h1>{tr.whatProblemsYouEncounterDuringUse}</h1>
      <Problem picture={<HiddenFilePicture />} text={tr.unableToReceiveFiles}>
        <Button onClick={lookAgain}>{tr.tryAgain}</Button>
      </Problem>
      <Problem picture={<UnreadableFilePicture />} text={tr.unableToViewTheFile}>
        <Button onClick={goToDocuments}>{tr.explore}</Button>
      </Problem>
      <Advertisement place="nativeUninstall" />
    </div>
  );
}

interface ProblemProps {
  picture: ReactNode;
  text: string;
  /** What may help. */
  children: ReactNode;
}

function Problem({ picture, text, children }: ProblemProps) {
  return (
    <section className={`${styles.card} ${styles.problem}`}>
      {picture}
      <p>{text}</p>
      {children}
    </section>
  );
}

/**
 * These are also keys of the translations, so a new reason needs a text of the same name. The
 * first is chosen to begin with, and "others" brings up the text field.
 */
const reasons = [
  "difficultToUse",
  "tooManyAds",
  "unableToViewTheFile",
  "unableToReceiveFiles",
  "others",
] as const;

/**
 * Stands outside the component to stay the same function across renders. React calls a ref
 * function again whenever it gets a new one, so an inline one would scroll the page at every
 * render. It gets null when the field goes.
 */
const bringIntoSight = (field: HTMLElement | null) => {
  field?.scrollIntoView({ block: "nearest" });
};

/** What is chosen and written here is neither kept nor sent. */
function ReasonPage() {
  const tr = useL10n();
  const [chosen, setChosen] = useState<(typeof reasons)[number]>(reasons[0]);
  return (
    <div className={styles.page}>
      <h1>{tr.whyUninstallApp(F.title)}</h1>
      {reasons.map((reason) => (
        <Choice
          key={reason}
          className={`${styles.card} ${styles.reason}`}
          group="reason"
          isChosen={reason === chosen}
          onChoose={() => setChosen(reason)}
        >
          <span>{tr[reason]}</span>
        </Choice>
      ))}
      {chosen === "others" && (
        <textarea
          ref={bringIntoSight}
          className={`${styles.card} ${styles.reason}`}
          rows={4}
          aria-label={tr.others}
          placeholder={tr.pleaseEnterReasonForUninstalling(F.title)}
        />
      )}
    </div>
  );
}
