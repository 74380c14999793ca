import type { AssistantOptions } from "@paperlon/platform";
import { useEffect, useState } from "react";
import { Heading } from "react-aria-components";
import { Button } from "../../elements/button.tsx";
import { Dialog } from "../../elements/dialog.tsx";
import dialogs from "../../elements/dialogs.module.css";
import { useL10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { withoutAdvertisements } from "../../placements/ad-visibility-cubit.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { ValueCubit } from "../../state/value-cubit.ts";
import { WorkPicture } from "../pictures.tsx";
import styles from "./wait-for-assistant.module.css";

/**
 * Shows that the assistant works, which may take minutes. Completes with its result, or with nothing
 * when the user doesn't want to wait any longer. Then the work ends too.
 */
export async function waitForAssistant<Result>(
  isTranslate: boolean,
  work: (options: AssistantOptions) => Promise<Result>,
): Promise<Result | undefined> {
  const ending = new AbortController();
  const share = new ValueCubit(0);
  const onProgress = (done: number) => share.update(done);
  const working = work({ signal: ending.signal, onProgress });
  const isDone = await withoutAdvertisements(() =>
    appRouter.show<boolean>((close) => (
      <WorkDialog isTranslate={isTranslate} share={share} working={working} close={close} />
    )),
  );
  if (isDone) return working;
  working.catch(() => undefined);
  ending.abort();
  return undefined;
}

interface WorkDialogProps {
  isTranslate: boolean;
  share: ValueCubit<number>;
  working: Promise<unknown>;
  close: (isDone?: boolean) => void;
}

function WorkDialog({ isTranslate, share, working, close }: WorkDialogProps) {
  const tr = useL10n();
  useEffect(() => {
    const finish = () => close(true);
    working.then(finish, finish);
  }, [working, close]);
  return (
    <Dialog isDismissable={false}>
      <div className={dialogs.column}>
        <div className={styles.picture}>
          <WorkPicture isTranslate={isTranslate} isWorking />
        </div>
        <Heading slot="title" className={dialogs.heading}>
          {isTranslate ? tr.translationProgress : tr.summaryProgress}
        </Heading>
        <Progress share={useStateOf(share)} />
        <Button look="outlined" onClick={() => close()}>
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
