/*
 * Asks whether the user wants to leave and, on yes, brings the router to rest before it tries to
 * close the window. The two buttons pass `true` or `false` to `close`, and that value is what the
 * awaited `show` gives back.
 */
import { Heading } from "react-aria-components";
import { Button, ButtonRow } from "../elements/button.tsx";
import { Dialog } from "../elements/dialog.tsx";
import styles from "../elements/dialogs.module.css";
import { useL10n } from "../l10n/l10n.ts";
import { appRouter } from "../navigation/app-router.ts";
import { Advertisement } from "../placements/advertisement.tsx";

/** Closes the application if the user wants that. */
export async function askBeforeExit(): Promise<void> {
  const isLeaving = await appRouter.show<boolean>((close) => <DialogWidgetExit close={close} />);
  // Anything but `true` stays, also a dialog that ends without an answer.
  if (!isLeaving) return;
  await appRouter.rest();
  // Browsers close only what was installed. Elsewhere the user gets back to the page before.
  window.close();
  // Takes effect only where `window.close()` left the page open.
  history.go(-2);
}

function DialogWidgetExit({ close }: { close: (isLeaving: boolean) => void }) {
  const tr = useL10n();
  return (
    <Dialog>
      <div className={styles.column}>
        <Heading slot="title" className={styles.question}>
          {tr.doYouWantExitApp}
        </Heading>
        <ButtonRow>
          <Button look="outlined" onClick={() => close(true)}>
            {tr.exit}
          </Button>
          <Button onClick={() => close(false)}>{tr.cancel}</Button>
        </ButtonRow>
      </div>
      <Advertisement place="nativeExit" />
    </Dialog>
  );
}
