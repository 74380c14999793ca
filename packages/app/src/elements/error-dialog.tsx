/*
 * Opens a dialog with a title, a description and a single button as a route of `appRouter`, and
 * waits until it is closed.
 */
import { Heading } from "react-aria-components";
import { useL10n } from "../l10n/l10n.ts";
import { appRouter } from "../navigation/app-router.ts";
import { Button } from "./button.tsx";
import { Dialog } from "./dialog.tsx";
import styles from "./dialogs.module.css";

/** Says what went wrong. Completes when the user has closed the dialog. */
export async function showErrorDialog(title: string, description: string): Promise<void> {
  // A tap outside closes it too, since `Dialog` allows that by default. The caller isn't told
  // which way it went.
  await appRouter.show((close) => (
    <ErrorDialog title={title} description={description} close={() => close()} />
  ));
}

/**
 * The heading's slot "title" gives the dialog its name for screen readers.
 */
function ErrorDialog(props: { title: string; description: string; close: () => void }) {
  return (
    <Dialog>
      <div className={styles.column}>
        <Heading slot="title" className={styles.heading}>
          {props.title}
        </Heading>
        <p className={styles.description}>{props.description}</p>
        <Button onClick={props.close}>{useL10n().ok}</Button>
      </div>
    </Dialog>
  );
}
