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

export interface LoadingOptions {
  /** It takes taps at once, but is seen only where it stays a while. */
  readonly isLate?: boolean;
}

/** How it is shown, if it is. */
const shown = new ValueCubit<LoadingOptions | undefined>(undefined);

/** What had the focus before it was covered. */
let covered: HTMLElement | undefined;

/** Covers the whole application while a tool works. Nothing below can be used, nor left by back. */
export const LoadingOverlay = {
  show(options: LoadingOptions = {}): void {
    forgetFailure();
    if (shown.state) return;
    covered = document.activeElement as HTMLElement;
    update(options);
  },

  hide(): void {
    if (!shown.state) return;
    // What is below can take the focus at once.
    flushSync(() => update(undefined));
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
    options?: LoadingOptions,
  ): Promise<Result | undefined> {
    LoadingOverlay.show(options);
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

function update(options: LoadingOptions | undefined): void {
  appRouter.disableBack(options !== undefined);
  registry.get(AdVisibilityCubit).update(options === undefined);
  shown.update(options);
}

/** The overlay's place in the application. */
export function LoadingOverlayView() {
  const tr = useL10n();
  const options = useStateOf(shown);
  return (
    <ModalOverlay
      className={`${styles.overlay} ${options?.isLate ? styles.late : ""}`}
      isOpen={options !== undefined}
      isKeyboardDismissDisabled
    >
      <Modal>
        <Dialog className={styles.card} aria-label={tr.loading}>
          <IndicatorLoading />
          <p>{tr.loading}</p>
        </Dialog>
      </Modal>
    </ModalOverlay>
  );
}
