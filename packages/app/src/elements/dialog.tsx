import type { ReactNode } from "react";
import { Dialog as AriaDialog, Modal, ModalOverlay } from "react-aria-components";
import { appRouter } from "../navigation/app-router.ts";
import { useRoute } from "../navigation/route-context.ts";
import styles from "./overlay.module.css";

interface DialogProps {
  /** What a screen reader calls it, unless a `Heading` with the slot "title" names it. */
  label?: string;
  /** Whether a tap outside closes it. */
  isDismissable?: boolean;
  className?: string;
  children: ReactNode;
}

/** The frame of a dialog. It is opened with `appRouter.show`. */
export function Dialog({ label, isDismissable = true, className = "", children }: DialogProps) {
  const { route, isLeaving } = useRoute();
  return (
    <ModalOverlay
      className={`${styles.overlay} ${styles.centred}`}
      style={{ zIndex: route.key }}
      isOpen={!isLeaving}
      onOpenChange={() => appRouter.maybePop()}
      isDismissable={isDismissable}
    >
      <Modal className={styles.dialog!}>
        <AriaDialog className={className} {...(label && { "aria-label": label })}>
          {children}
        </AriaDialog>
      </Modal>
    </ModalOverlay>
  );
}
