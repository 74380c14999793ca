import { type InputHTMLAttributes, type MouseEvent, type ReactNode, useId, useRef } from "react";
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
  const field = useRef<HTMLInputElement>(null);
  // The phone's keyboard stays for as long as the field has the focus.
  const keepFocus = (event: MouseEvent) => {
    if (event.target === field.current) return;
    event.preventDefault();
    field.current!.focus();
  };
  return (
    <div>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it only keeps the focus where it is. */}
      <div className={`${styles.field} ${error ? styles.wrong : ""}`} onMouseDown={keepFocus}>
        <input
          ref={field}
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

/** Lets the user type the form's text anew that was refused, unless that has begun meanwhile. */
export function selectField(form: HTMLFormElement, refused: string): void {
  const field = form.querySelector("input")!;
  if (field.value !== refused) return;
  field.focus();
  field.select();
}
