import { type FormEvent, type ReactNode, useLayoutEffect, useRef } from "react";
import styles from "./viewer-dialog.module.css";

interface ViewerDialogProps {
  readonly label: string;
  /** Whether the label stands above, beside a button to close. */
  readonly hasTitle?: boolean;
  /** Whether a tap beside it leaves it open. */
  readonly isFirm?: boolean;
  readonly children: ReactNode;
  /** The text of the button that agrees. */
  readonly action: string;
  readonly onSubmit: (event: FormEvent<HTMLFormElement>) => void;
  /** Told of the end, whichever it was. */
  readonly onClose: () => void;
}

/** Asks something, before anything else can be done. */
export function ViewerDialog(props: ViewerDialogProps) {
  const { label, hasTitle = false, isFirm = false, children, action, onSubmit, onClose } = props;
  const dialog = useRef<HTMLDialogElement>(null);
  useLayoutEffect(() => {
    if (!dialog.current!.open) dialog.current!.showModal();
  }, []);
  const close = () => dialog.current!.close();
  return (
    <dialog
      ref={dialog}
      className={styles.dialog}
      aria-label={label}
      closedby={isFirm ? "closerequest" : "any"}
      onClose={onClose}
    >
      <form method="dialog" onSubmit={onSubmit}>
        {hasTitle && (
          <div className={styles.title}>
            <h2>{label}</h2>
            <button type="button" aria-label="Close" onClick={close}>
              <svg viewBox="0 0 24 24" aria-hidden="true">
                <path d="M6 6L18 18M18 6L6 18" />
              </svg>
            </button>
          </div>
        )}
        {children}
        <div className={styles.actions}>
          <button type="button" onClick={close}>
            CANCEL
          </button>
          <button type="submit">{action}</button>
        </div>
      </form>
    </dialog>
  );
}
