import { type FormEvent, type ReactNode, useLayoutEffect, useRef } from "react";
import styles from "./viewer-dialog.module.css";
import { useTexts } from "./viewer-texts.ts";

interface ViewerDialogProps {
  readonly label: string;
  /** Whether the label stands above, beside a button to close. */
  readonly hasTitle?: boolean;
  /** Whether a tap beside it leaves it open. */
  readonly isFirm?: boolean;
  readonly children?: ReactNode;
  /** The text of the button that agrees. */
  readonly action: string;
  readonly onSubmit: (event: FormEvent<HTMLFormElement>) => void;
  /** Told of the end, whichever it was. */
  readonly onClose: () => void;
}

/** Opens a dialog over everything else. Returns what its element is to refer to, and how to close it. */
export function useModal() {
  const dialog = useRef<HTMLDialogElement>(null);
  useLayoutEffect(() => {
    if (!dialog.current!.open) dialog.current!.showModal();
  }, []);
  return [dialog, () => dialog.current!.close()] as const;
}

interface CloseButtonProps {
  readonly label?: string;
  readonly onClick: () => void;
}

export function CloseButton({ label, onClick }: CloseButtonProps) {
  const { close } = useTexts();
  return (
    <button type="button" aria-label={label ?? close} onClick={onClick}>
      <svg viewBox="0 0 24 24" aria-hidden="true">
        <path d="M6 6L18 18M18 6L6 18" />
      </svg>
    </button>
  );
}

/** Asks something, before anything else can be done. */
export function ViewerDialog(props: ViewerDialogProps) {
  const { label, hasTitle = false, isFirm = false, children, action, onSubmit, onClose } = props;
  const [dialog, close] = useModal();
  const { cancel } = useTexts();
  return (
    <dialog
      ref={dialog}
      dir="auto"
      className={styles.dialog}
      aria-label={label}
      closedby={isFirm ? "closerequest" : "any"}
      onClose={onClose}
    >
      <form method="dialog" onSubmit={onSubmit}>
        {hasTitle && (
          <div className={styles.title}>
            <h2>{label}</h2>
            <CloseButton onClick={close} />
          </div>
        )}
        {children}
        <div className={styles.actions}>
          <button type="button" onClick={close}>
            {cancel}
          </button>
          <button type="submit">{action}</button>
        </div>
      </form>
    </dialog>
  );
}
