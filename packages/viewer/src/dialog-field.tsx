import { type FormEvent, type InputHTMLAttributes, useEffect, useId, useRef } from "react";
import styles from "./dialog-field.module.css";

interface DialogFieldProps extends InputHTMLAttributes<HTMLInputElement> {
  /** What stands above. */
  readonly hint: string;
  readonly label: string;
  /** What was wrong with the last answer. */
  readonly error: string | false;
}

const fieldName = "text";

/** Where a dialog wants something typed; the keyboard is there at once. A button can stand in it. */
export function DialogField({ hint, label, error, children, ...input }: DialogFieldProps) {
  const field = useRef<HTMLInputElement>(null);
  const [hintID, errorID] = [useId(), useId()];
  // Once the dialog is open, which gives the focus to its first button.
  useEffect(() => field.current!.focus(), []);
  return (
    <div className={styles.field}>
      <p id={hintID}>{hint}</p>
      <div className={styles.box}>
        <input
          {...input}
          ref={field}
          name={fieldName}
          aria-label={label}
          placeholder={label}
          aria-invalid={error !== false}
          aria-describedby={`${hintID} ${errorID}`}
        />
        {children}
      </div>
      <p id={errorID} className={styles.error} role="alert">
        {error}
      </p>
    </div>
  );
}

/** Takes what was typed out of the field, which is ready for another answer then. */
export function takeText({ currentTarget }: FormEvent<HTMLFormElement>): string {
  const field = currentTarget.elements.namedItem(fieldName) as HTMLInputElement;
  const { value } = field;
  field.value = "";
  field.focus();
  return value;
}
