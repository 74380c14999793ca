import type { AssistantOptions } from "@paperlon/platform";
import { useEffect, useState } from "react";
import { Heading } from "react-aria-components";
import { Button } from "../../elements/button.tsx";
import { workBehind } from "../../elements/count-steps.tsx";
import { Dialog } from "../../elements/dialog.tsx";
import dialogs from "../../elements/dialogs.module.css";
import { useL10n } from "../../l10n/l10n.ts";
import { holdPage } from "../../navigation/hold-page.ts";
import { withoutAdvertisements } from "../../placements/ad-visibility-cubit.ts";
import { WorkPicture } from "../pictures.tsx";
import styles from "./wait-for-assistant.module.css";

/**
 * Shows that the assistant works, which may take minutes. Completes with its result, or with nothing
 * when the user doesn't want to wait any longer. Then the work ends too.
 */
export function waitForAssistant<Result>(
  isTranslate: boolean,
  work: (options: AssistantOptions) => Promise<Result>,
): Promise<Result | undefined> {
  const release = holdPage();
  return withoutAdvertisements(() =>
    workBehind(work, (share, giveUp) => (
      <WorkDialog isTranslate={isTranslate} share={share} onCancel={giveUp} />
    )),
  ).finally(release);
}

interface WorkDialogProps {
  isTranslate: boolean;
  /** How much is done, from 0 to 1. */
  share: number;
  onCancel: () => void;
}

function WorkDialog({ isTranslate, share, onCancel }: WorkDialogProps) {
  const tr = useL10n();
  return (
    <Dialog isDismissable={false}>
      <div className={dialogs.column}>
        <div className={styles.picture}>
          <WorkPicture isTranslate={isTranslate} isWorking />
        </div>
        <Heading slot="title" className={dialogs.heading}>
          {isTranslate ? tr.translationProgress : tr.summaryProgress}
        </Heading>
        <Progress share={share} />
        <Button look="outlined" onClick={() => onCancel()}>
          {tr.cancel}
        </Button>
      </div>
    </Dialog>
  );
}

/** How much is done, as far as that is known, and for how long the user has waited. */
function Progress({ share }: { share: number }) {
  const tr = useL10n();
  const [seconds, setSeconds] = useState(0);
  useEffect(() => {
    const start = performance.now();
    const timer = setInterval(() => {
      setSeconds(Math.floor((performance.now() - start) / 1000));
    }, 1000);
    return () => clearInterval(timer);
  }, []);
  return (
    <div className={styles.progress}>
      <progress aria-label={tr.loading} {...(share > 0 && { value: share })} />
      <span>{`${Math.floor(seconds / 60)}:${`${seconds % 60}`.padStart(2, "0")}`}</span>
    </div>
  );
}
