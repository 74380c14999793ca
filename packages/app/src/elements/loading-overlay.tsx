import { Dialog, Modal, ModalOverlay } from "react-aria-components";
import { useL10n } from "../l10n/l10n.ts";
import { logger } from "../logger.ts";
import { appRouter } from "../navigation/app-router.ts";
import { registry } from "../state/holders.ts";
import { useStateOf } from "../state/use-state-of.ts";
import { ValueCubit } from "../state/value-cubit.ts";
import { AdVisibilityCubit } from "./ad-visibility-cubit.ts";
import { IndicatorLoading } from "./indicator-loading.tsx";
import styles from "./loading-overlay.module.css";

const isShown = new ValueCubit(false);

/** Covers the whole application while a tool works. Nothing below can be used, nor left by back. */
export const LoadingOverlay = {
  show(): void {
    if (isShown.state) return;
    setShown(true);
  },

  hide(): void {
    setShown(false);
  },

  /** Covers it while something is done. `onFailure` tells the user that it could not be done. */
  async during(work: () => Promise<void>, onFailure: (error: unknown) => void): Promise<void> {
    LoadingOverlay.show();
    try {
      await work();
    } catch (error) {
      logger.error("What the user waited for failed", error);
      onFailure(error);
    } finally {
      LoadingOverlay.hide();
    }
  },
};

function setShown(shown: boolean): void {
  appRouter.disableBack(shown);
  registry.get(AdVisibilityCubit).update(!shown);
  isShown.update(shown);
}

/** The overlay's place in the application. */
export function LoadingOverlayView() {
  const tr = useL10n();
  return (
    <ModalOverlay className={styles.overlay} isOpen={useStateOf(isShown)} isKeyboardDismissDisabled>
      <Modal>
        <Dialog className={styles.card} aria-label={tr.loading}>
          <IndicatorLoading />
          <p>{tr.loading}</p>
        </Dialog>
      </Modal>
    </ModalOverlay>
  );
}
