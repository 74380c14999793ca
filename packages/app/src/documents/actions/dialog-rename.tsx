import { type FormEvent, useRef, useState } from "react";
import { Heading } from "react-aria-components";
import { Button, ButtonRow } from "../../elements/button.tsx";
import { Dialog } from "../../elements/dialog.tsx";
import styles from "../../elements/dialogs.module.css";
import { IconButton } from "../../elements/icon-button.tsx";
import { selectField, TextField } from "../../elements/text-field.tsx";
import { forgetFailure, showToast } from "../../elements/toast.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { useBackGuard } from "../../navigation/route-context.ts";
import { hasSpecialCharacter, isNote, isTooLong } from "../store/file-name.ts";

/** Gives nothing when it has told the user why the file can't have that name. */
type Rename<Result> = (name: string) => Promise<Result | undefined>;

interface RenameOptions {
  /** The file is yet to be made. */
  isNew?: boolean;
  /** Asks whoever wants to give up, above the dialog. */
  mayLeave?: (() => Promise<boolean>) | undefined;
}

export const DialogRename = {
  /**
   * Asks for a new name, without the extension, and renames. Completes with what `rename` gives, or
   * with nothing when the user gives up.
   */
  show<Result>(
    name: string,
    rename: Rename<Result>,
    options: RenameOptions = {},
  ): Promise<Result | undefined> {
    return appRouter.show<Result>((close) => (
      <RenameForm name={name} rename={rename} {...options} close={close} />
    ));
  },
};

interface RenameFormProps<Result> extends RenameOptions {
  name: string;
  rename: Rename<Result>;
  close: (result?: Result) => void;
}

function RenameForm<Result>(props: RenameFormProps<Result>) {
  const { name, rename, isNew = false, mayLeave, close } = props;
  const tr = useL10n();
  const [text, setText] = useState(name);
  const trimmed = text.trim();
  const saving = useRef<Promise<void>>(undefined);
  const leave = async () => {
    // Whoever left now would never hear what the file is called.
    if (saving.current) return saving.current;
    if (!mayLeave || (await mayLeave())) close();
  };
  useBackGuard(leave);

  const save = (event: FormEvent<HTMLFormElement>) => {
    event.preventDefault();
    const form = event.currentTarget;
    const refuse = (reason: string) => {
      showToast(reason);
      selectField(form, text);
    };
    if (!trimmed) return refuse(tr.fileNameCannotBeEmpty);
    // No list would show a document that is named like a note.
    if (hasSpecialCharacter(trimmed) || isNote(trimmed)) return refuse(tr.errorCharacter);
    if (isTooLong(trimmed)) return refuse(tr.nameTooLong);
    // A second tap would look for the file under its old name, also while the dialog closes.
    if (saving.current) return;
    forgetFailure();
    saving.current = rename(trimmed).then((result) => {
      if (result !== undefined) return close(result);
      saving.current = undefined;
      selectField(form, text);
    });
  };
  return (
    <Dialog isDismissable={!isNew}>
      <form className={styles.form} onSubmit={save}>
        <Heading slot="title" className={styles.heading}>
          {isNew ? tr.setName : tr.fileName}
        </Heading>
        <TextField
          label={tr.fileName}
          placeholder={tr.pleaseEnterFileName}
          value={text}
          onChange={setText}
          onFocus={(event) => event.target.select()}
          action={text && <IconButton icon="clean" label={tr.clear} onClick={() => setText("")} />}
        />
        <ButtonRow>
          <Button look="outlined" onClick={leave}>
            {tr.cancel}
          </Button>
          <Button type="submit" look={trimmed ? "filled" : "faint"}>
            {tr.save}
          </Button>
        </ButtonRow>
      </form>
    </Dialog>
  );
}
