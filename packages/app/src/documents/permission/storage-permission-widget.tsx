/*
 * Asks for access to the documents or, while the storage is lost, says that it is gone. The
 * button, a return to the page and a timer all lead to `check`, which has the permission cubit
 * look again. The result isn't read here: it becomes the cubit's state, and whoever listens there
 * acts on it.
 */
import { useEffect } from "react";
import { AnalyticLogger } from "../../analytics/analytic-logger.ts";
import { ShellEvent } from "../../analytics/app-event.ts";
import { EmptyPlace } from "../../elements/empty-place.tsx";
import { Icon } from "../../elements/icons/icon.tsx";
import { F } from "../../flavor.ts";
import { useL10n } from "../../l10n/l10n.ts";
import { registry } from "../../state/holders.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { StorageLostCubit } from "../store/document-search.ts";
import { ContinueButton, PermissionPicture } from "./permission-parts.tsx";
import { StoragePermissionCubit } from "./storage-permission-cubit.ts";
import styles from "./storage-permission-widget.module.css";

/** How often to look for a storage that is gone, in milliseconds. */
const lookInterval = 2000;

/** Stands where the documents would, until they can be read. */
export function StoragePermissionWidget() {
  const tr = useL10n();
  const isLost = useStateOf(registry.get(StorageLostCubit));

  // Whoever comes back may have changed what is allowed.
  useEffect(() => {
    const listening = new AbortController();
    const { signal } = listening;
    // The event fires on hiding as well as on showing, so `check` is skipped while the page is
    // hidden. Aborting the controller takes the listener away on unmount.
    document.addEventListener("visibilitychange", () => document.hidden || check(), { signal });
    return () => listening.abort();
  }, []);

  useEffect(() => {
    // The screen for a lost storage has no button, so the timer asks in the user's place. It is
    // cleared as soon as `isLost` turns false or the widget goes.
    if (!isLost) return;
    const looking = setInterval(check, lookInterval);
    return () => clearInterval(looking);
  }, [isLost]);

  const ask = () => {
    AnalyticLogger.logEventWithScreen(ShellEvent.Enter_FROM_PER_AllFile);
    check();
  };
  // This return has to stay below the hooks, which React needs in the same order on every render.
  if (isLost) {
    return (
      <EmptyPlace text={tr.storageGone}>
        <Icon name="folder" size={64} />
      </EmptyPlace>
    );
  }
  return (
    <section className={styles.panel}>
      <h1>
        {tr.welcomeTo}
        <br />
        <span className={styles.name}>{F.title}</span>
      </h1>
      <PermissionPicture icon="folder">{tr.allowAccessTo}</PermissionPicture>
      <p>
        {tr.toContinuePleaseGrant} <span className={styles.name}>{F.title}</span>{" "}
        {tr.acceptToYourFile}
      </p>
      <ContinueButton onClick={ask} />
    </section>
  );
}

function check(): void {
  registry.get(StoragePermissionCubit).check();
}
