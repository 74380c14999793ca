import { type FormEvent, useSyncExternalStore } from "react";
import { ViewerDialog } from "../viewer-dialog.tsx";
import { useTexts } from "../viewer-texts.ts";
import type { DocumentForm } from "./document-form.ts";
import type { PdfChoiceFormField } from "./form-fields.ts";
import styles from "./list-dialog.module.css";

/** Where the options of a list box are chosen. */
export function ListDialog({ form }: { readonly form: DocumentForm }) {
  const field = useSyncExternalStore(form.subscribe, () => form.openList);
  const close = () => {
    form.openList = undefined;
  };
  return field && <OptionList field={field} close={close} />;
}

function OptionList(props: { readonly field: PdfChoiceFormField; readonly close: () => void }) {
  const { field, close } = props;
  const { label, options, multiSelect } = field.facts;
  const { ok } = useTexts();
  const choose = ({ currentTarget }: FormEvent<HTMLFormElement>) => {
    field.select(new FormData(currentTarget).getAll("option").map(Number));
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
