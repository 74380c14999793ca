/*
 * Explains in a dialog why notifications are worth having and turns the user's choice into a
 * boolean. `show` gives the dialog a `close` callback through the router, the two buttons call it
 * with `true` or `false`, and that value completes the promise. `PermissionUtil` uses it for users
 * whose browser already holds a refusal.
 */
import { Heading } from "react-aria-components";
import { Button } from "../../elements/button.tsx";
import { Dialog } from "../../elements/dialog.tsx";
import dialogStyles from "../../elements/dialogs.module.css";
import { Icon } from "../../elements/icons/icon.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import styles from "./notification-permission-dialog.module.css";
import { ContinueButton, PermissionPicture } from "./permission-parts.tsx";

export const NotificationPermissionDialog = {
  /** Says what notifications are good for. True when the user wants them after all. */
  async show(): Promise<boolean> {
    const answer = await appRouter.show<boolean>((close) => <PermissionDialog close={close} />);
    // A dialog that ends without an answer counts as "later", so the caller gets a plain boolean
    // and `false` covers both cases.
    return answer ?? false;
  },
};

function PermissionDialog({ close }: { close: (isWanted: boolean) => void }) {
  const tr = useL10n();
  return (
    <Dialog>
      <div className={dialogStyles.column}>
        <Heading slot="title" className={styles.title}>
          {tr.enableNotification}
        </Heading>
        <p className={styles.reason}>
          <Icon name="megaphone" />
          {tr.neverMiss}
        </p>
        <PermissionPicture icon="bell">{tr.notification}</PermissionPicture>
        <ContinueButton onClick={() => close(true)} />
        <Button look="plain" onClick={() => close(false)}>
          {tr.later}
        </Button>
      </div>
    </Dialog>
  );
}
