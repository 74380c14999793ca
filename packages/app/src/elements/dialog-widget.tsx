import { Heading } from "react-aria-components";
import { useL10n } from "../l10n/l10n.ts";
import { appRouter } from "../navigation/app-router.ts";
import { Button, ButtonRow } from "./button.tsx";
import { Dialog } from "./dialog.tsx";
import styles from "./dialogs.module.css";
import { TrashPicture } from "./trash-picture.tsx";

interface Question {
  /** What the confirming button says. */
  label: string;
  /** The question. Without one it is whether to delete the file. */
  title?: string | undefined;
}

export const DialogWidget = {
  /** Asks for a yes or no. True only when the user confirms. */
  async show(label: string, { title }: { title?: string } = {}): Promise<boolean> {
    const answer = await appRouter.show<boolean>((close) => (
      <Confirmation label={label} title={title} close={close} />
    ));
    return answer ?? false;
  },
};

function Confirmation({ label, title, close }: Question & { close: (answer: boolean) => void }) {
  const tr = useL10n();
  return (
    <Dialog>
      <div className={styles.column}>
        {!title && <TrashPicture />}
        <Heading slot="title" className={styles.question}>
          {title ?? tr.areYouSure}
        </Heading>
        <ButtonRow>
          <Button look="outlined" onClick={() => close(false)}>
            {tr.cancel}
          </Button>
          <Button onClick={() => close(true)}>{label}</Button>
        </ButtonRow>
      </div>
    </Dialog>
  );
}
