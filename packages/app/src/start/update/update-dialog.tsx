/*
 * Asks the user to update and holds up the caller until there is an answer. The router shows the
 * card and hands it a close function, and calling that lets show complete. When the configuration
 * forces the update, the card never closes itself, so a start that waits for it goes no further.
 */
import { type AppUpdate, appStore } from "@paperlon/platform";
import { Heading } from "react-aria-components";
import { RemoteConfigManager } from "../../configuration/remote-config-manager.ts";
import { Button } from "../../elements/button.tsx";
import { Dialog } from "../../elements/dialog.tsx";
import dialogStyles from "../../elements/dialogs.module.css";
import { Picture } from "../../elements/icons/picture.tsx";
import { F } from "../../flavor.ts";
import { useL10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { useBackGuard } from "../../navigation/route-context.ts";
import { SharedPreferencesManager } from "../../preferences/shared-preferences-manager.ts";

export const UpdateDialog = {
  /** Stays until the user has answered, and for as long as nothing goes without the update. */
  async show(update: AppUpdate): Promise<void> {
    await appRouter.show((close) => <UpdateCard update={update} close={() => close()} />);
  },
};

function UpdateCard({ update, close }: { update: AppUpdate; close: () => void }) {
  const tr = useL10n();
  const { isForceUpdate } = RemoteConfigManager.appConfig;
  // Together with isDismissable={false} below, this leaves the buttons as the only way to answer.
  useBackGuard("ignored");
  const answer = (isWanted: boolean) => {
    // Either answer counts as having been asked. initUpgrader compares this time with its pause of
    // three days, so after an answer today a version that is not urgent is not offered again two
    // days later.
    void SharedPreferencesManager.setUpdateAlertTime(Date.now());
    if (isWanted) appStore.openPage();
    // A forced update leaves the card in place after the store page is opened, so the button can
    // be used again.
    if (!isForceUpdate) close();
  };
  return (
    <Dialog isDismissable={false}>
      <div className={dialogStyles.column}>
        <Heading slot="title" className={dialogStyles.heading}>
          {tr.updateApp}
        </Heading>
        <Picture width={69} height={69}>
          <circle cx="34.5" cy="34.5" r="34.5" fill="var(--brand-light)" />
          <path
            stroke="var(--brand)"
            strokeWidth="5"
            strokeLinecap="round"
            strokeLinejoin="round"
            d="M34.5 46V21m-10.5 10.5L34.5 21 45 31.5M22 52h25"
          />
        </Picture>
        <p className={dialogStyles.description}>
          {tr.updateText(F.title, update.version, update.installed)}
        </p>
        <p className={dialogStyles.question}>{tr.updateQuestion}</p>
        <div className={dialogStyles.form}>
          <Button onClick={() => answer(true)}>{tr.updateNow}</Button>
          {!isForceUpdate && (
            <Button look="plain" onClick={() => answer(false)}>
              {tr.later}
            </Button>
          )}
        </div>
      </div>
    </Dialog>
  );
}
