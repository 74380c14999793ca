/*
 * Shows the options of the open list box in a dialog and hands what is chosen to its field. The
 * dialog is there as long as form.openList is set, and closing clears it. Until the form is
 * submitted, ticks live in the inputs alone, so a whole choice becomes one step to undo.
 */
import { type FormEvent, useSyncExternalStore } from "react";
import { ViewerDialog } from "../viewer-dialog.tsx";
import { useTexts } from "../viewer-texts.ts";
import type { DocumentForm, OpenList } from "./document-form.ts";
import styles from "./list-dialog.module.css";

/** Where the options of a list box are chosen. */
export function ListDialog({ form }: { readonly form: DocumentForm }) {
  const list = useSyncExternalStore(form.subscribe, () => form.openList);
  const close = () => {
    form.openList = undefined;
  };
  return list && <OptionList {...list} close={close} />;
}

function OptionList({ field, widget, close }: OpenList & { readonly close: () => void }) {
  const { label, options, multiSelect } = field.facts;
  const { ok } = useTexts();
  const choose = ({ currentTarget }: FormEvent<HTMLFormElement>) => {
    // Checked inputs give their positions as strings, in the order of the options: "0" and "2"
    // become [0, 2], and nothing checked becomes []. The field ignores a choice equal to its
    // present one.
    field.select(new FormData(currentTarget).getAll("option").map(Number), widget.index);
  };
  return (
    <ViewerDialog label={label} isFirm action={ok} onSubmit={choose} onClose={close}>
      <div className={styles.options}>
        {options.map((text, index) => (
          <label key={index} className={styles.option}>
            <input
              type={multiSelect ? "checkbox" : "radio"}
              name="option"
              value={index}
              defaultChecked={field.getValue().includes(index)}
            />
            <bdi>{text}</bdi>
          </label>
        ))}
      </div>
    </ViewerDialog>
  );
}
