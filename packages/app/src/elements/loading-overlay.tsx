import { Dialog, Modal, ModalOverlay } from "react-aria-components";
import { flushSync } from "react-dom";
import { useL10n } from "../l10n/l10n.ts";
import { logger } from "../logger.ts";
import { appRouter } from "../navigation/app-router.ts";
import { AdVisibilityCubit } from "../placements/ad-visibility-cubit.ts";
import { registry } from "../state/holders.ts";
import { useStateOf } from "../state/use-state-of.ts";
import { ValueCubit } from "../state/value-cubit.ts";
import { IndicatorLoading } from "./indicator-loading.tsx";
import styles from "./loading-overlay.module.css";
import { forgetFailure } from "./toast.tsx";

const isShown = new ValueCubit(false);

/** What had the focus before it was covered. */
let covered: HTMLElement | undefined;

/** Covers the whole application while a tool works. Nothing below can be used, nor left by back. */
export const LoadingOverlay = {
  show(): void {
    forgetFailure();
    if (isShown.state) return;
    covered = document.activeElement as HTMLElement;
    setShown(true);
  },

  hide(): void {
    if (!isShown.state) return;
    // What is below can take the focus at once.
    flushSync(() => setShown(false));
    // A frame later it would miss a key, and what opens next would not return it there.
    covered?.focus({ preventScroll: true });
  },

  /**
   * Covers it while something is done, and gives what comes of that at once when nothing covers it any
   * more: only then can a result take the focus. `onFailure` tells the user that it could not be done.
   */
  async during<Result>(
    work: () => Promise<Result>,
    onFailure: (error: unknown) => void,
  ): Promise<Result | undefined> {
    LoadingOverlay.show();
    try {
      return await work();
    } catch (error) {
      logger.error("What the user waited for failed", error);
      onFailure(error);
      return undefined;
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
