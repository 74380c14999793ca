import { type InputHTMLAttributes, type ReactNode, useId } from "react";
import styles from "./text-field.module.css";

interface TextFieldProps extends Omit<InputHTMLAttributes<HTMLInputElement>, "onChange"> {
  /** What a screen reader calls it. */
  label: string;
  value: string;
  onChange: (value: string) => void;
  /** What is wrong with the text, shown below. */
  error?: string | undefined;
  /** A button at the field's end. */
  action?: ReactNode;
}

/** A field for one line of text. */
export function TextField({ label, onChange, error, action, ...attributes }: TextFieldProps) {
  const errorId = useId();
  return (
    <div>
      <div className={`${styles.field} ${error ? styles.wrong : ""}`}>
        <input
          aria-label={label}
          aria-invalid={error !== undefined}
          aria-describedby={errorId}
          autoComplete="off"
          spellCheck={false}
          onChange={(event) => onChange(event.target.value)}
          {...attributes}
        />
        {action}
      </div>
      <p id={errorId} className={error && styles.error} role="alert">
        {error}
      </p>
    </div>
  );
}

/** Lets the user type the form's text anew. */
export function selectField(form: HTMLFormElement): void {
  const field = form.querySelector("input")!;
  field.focus();
  field.select();
}
