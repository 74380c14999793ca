import type { ReactNode } from "react";
import { Dialog as AriaDialog, Modal, ModalOverlay } from "react-aria-components";
import { appRouter } from "../navigation/app-router.ts";
import { useRoute } from "../navigation/route-context.ts";
import styles from "./overlay.module.css";

interface DialogProps {
  /** What a screen reader calls it, where no `Heading` names it. */
  label?: string;
  /** Darkens what is behind it, for pictures. */
  isDark?: boolean;
  /** It takes taps at once, but is seen only where it stays a while. */
  isLate?: boolean;
  /** Whether a tap outside closes it. */
  isDismissable?: boolean;
  className?: string;
  children: ReactNode;
}

/**
 * The frame of a dialog, which a `Heading` with the slot "title" names. It is opened with
 * `appRouter.show`. Its first field gets the focus.
 */
export function Dialog(props: DialogProps) {
  const { label, isDark = false, isLate = false, isDismissable = true } = props;
  const { className = "", children } = props;
  const { route, isLeaving } = useRoute();
  return (
    <ModalOverlay
      className={`${styles.overlay} ${styles.centred} ${isDark ? styles.dark : ""} ${isLate ? styles.late : ""}`}
      style={{ zIndex: route.key }}
      isOpen={!isLeaving}
      onOpenChange={() => appRouter.top === route && appRouter.maybePop()}
      isDismissable={isDismissable}
    >
      <Modal className={styles.dialog} onEnter={focusField}>
        <AriaDialog className={className} {...(label && { "aria-label": label })}>
          {children}
        </AriaDialog>
      </Modal>
    </ModalOverlay>
  );
}

/** With the focus there any earlier, the dialog would wait for the phone's keyboard to show. */
function focusField(dialog: HTMLElement): void {
  dialog.querySelector("input")?.focus();
}
