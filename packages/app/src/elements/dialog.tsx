import type { ReactNode } from "react";
import { Dialog as AriaDialog, Modal, ModalOverlay } from "react-aria-components";
import { appRouter } from "../navigation/app-router.ts";
import { useRoute } from "../navigation/route-context.ts";
import styles from "./overlay.module.css";

interface DialogProps {
  /** Whether a tap outside closes it. */
  isDismissable?: boolean;
  className?: string;
  children: ReactNode;
}

/**
 * The frame of a dialog, which a `Heading` with the slot "title" names. It is opened with
 * `appRouter.show`.
 */
export function Dialog({ isDismissable = true, className = "", children }: DialogProps) {
  const { route, isLeaving } = useRoute();
  return (
    <ModalOverlay
      className={`${styles.overlay} ${styles.centred}`}
      style={{ zIndex: route.key }}
      isOpen={!isLeaving}
      onOpenChange={() => appRouter.maybePop()}
      isDismissable={isDismissable}
    >
      <Modal className={styles.dialog}>
        <AriaDialog className={className}>{children}</AriaDialog>
      </Modal>
    </ModalOverlay>
  );
}
