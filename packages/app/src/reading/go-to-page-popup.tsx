/*
 * Shows a dialog with one field through the router and hands back the page number typed there.
 * Submitting runs the text through a check against the page count: a usable number closes the
 * dialog with it, anything else leaves it open with an error.
 */
import { readPageNumber } from "@paperlon/viewer";
import { type FormEvent, useState } from "react";
import { Heading } from "react-aria-components";
import { Button, ButtonRow } from "../elements/button.tsx";
import { Dialog } from "../elements/dialog.tsx";
import dialogStyles from "../elements/dialogs.module.css";
import { selectField, TextField } from "../elements/text-field.tsx";
import { useL10n } from "../l10n/l10n.ts";
import { appRouter } from "../navigation/app-router.ts";
import styles from "./go-to-page-popup.module.css";

export const GoToPagePopup = {
  /** Asks for a page's number. Completes with nothing when the user gives up. */
  show(pageCount: number): Promise<number | undefined> {
    return appRouter.show<number>((close) => <PageForm pageCount={pageCount} close={close} />);
  },
};

function PageForm(props: { pageCount: number; close: (pageNumber?: number) => void }) {
  const { pageCount, close } = props;
  const tr = useL10n();
  const [text, setText] = useState("");
  // Set only by a failed submit, so it stays while the user types on.
  const [error, setError] = useState<string>();

  const go = (event: FormEvent<HTMLFormElement>) => {
    // Without this the browser would submit the form itself and load the page anew.
    event.preventDefault();
    const pageNumber = readPageNumber(text, pageCount);
    // Zero and undefined both count as unusable here, which fits pages that are numbered from 1.
    if (pageNumber) return close(pageNumber);
    // With 12 pages the message ends in "(1–12)".
    setError(`${tr.invalid} (1–${pageCount})`);
    selectField(event.currentTarget, text);
  };
  return (
    <Dialog className={styles.dialog}>
      <form className={styles.form} onSubmit={go}>
        <Heading slot="title" className={dialogStyles.heading}>
          {tr.goToPage}
        </Heading>
        <div>
          <p className={styles.label} aria-hidden="true">
            {tr.pageNumber}
          </p>
          <TextField
            label={tr.pageNumber}
            placeholder={tr.enterPageNumber(1, pageCount)}
            inputMode="numeric"
            value={text}
            onChange={setText}
            error={error}
          />
        </div>
        <ButtonRow>
          <Button look="outlined" onClick={() => close()}>
            {tr.cancel}
          </Button>
          <Button type="submit">{tr.go}</Button>
        </ButtonRow>
      </form>
    </Dialog>
  );
}
