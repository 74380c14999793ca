import { Heading } from "react-aria-components";
import { L10n, useL10n } from "../l10n/l10n.ts";
import { appRouter } from "../navigation/app-router.ts";
import { Button, ButtonRow } from "./button.tsx";
import { Dialog } from "./dialog.tsx";
import styles from "./dialogs.module.css";
import { TrashPicture } from "./trash-picture.tsx";

export interface Question {
  /** What the confirming button says. */
  label: string;
  /** The question. Without one it is whether to delete files. */
  title?: string | undefined;
  fileCount?: number | undefined;
  /** The only file that would be deleted. */
  fileName?: string | undefined;
}

export const DialogWidget = {
  /** Asks for a yes or no. True only when the user confirms. */
  async show(label: string, question: Omit<Question, "label"> = {}): Promise<boolean> {
    const answer = await appRouter.show<boolean>((close) => (
      <Confirmation label={label} {...question} close={close} />
    ));
    return answer ?? false;
  },

  /** Asks before something is left that nothing keeps. */
  confirmDiscard(): Promise<boolean> {
    const { discard, exitAndDiscard } = L10n.tr;
    return DialogWidget.show(discard, { title: exitAndDiscard });
  },
};

interface ConfirmationProps extends Question {
  close: (answer: boolean) => void;
}

function Confirmation({ label, title, fileCount = 1, fileName, close }: ConfirmationProps) {
  const tr = useL10n();
  const deletion = fileCount === 1 ? tr.areYouSure : tr.deleteFiles(fileCount);
  return (
    <Dialog>
      <div className={styles.column}>
        {!title && <TrashPicture />}
        <Heading slot="title" className={styles.question}>
          {title ?? deletion}
        </Heading>
        {fileName && <bdi className={styles.description}>{fileName}</bdi>}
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
