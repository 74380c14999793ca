import { type ReactNode, useEffect } from "react";
import { Heading } from "react-aria-components";
import { useL10n } from "../l10n/l10n.ts";
import { appRouter } from "../navigation/app-router.ts";
import { useStateOf } from "../state/use-state-of.ts";
import { ValueCubit } from "../state/value-cubit.ts";
import { Button } from "./button.tsx";
import { Dialog } from "./dialog.tsx";
import styles from "./dialogs.module.css";
import { IndicatorLoading } from "./indicator-loading.tsx";
import { forgetFailure } from "./toast.tsx";

interface Steps {
  /** Ends the work when the user gives up. */
  readonly signal: AbortSignal;
  /** To be called with the number of those that are done. */
  readonly onProgress: (done: number) => void;
}

/**
 * Does something of many steps, and shows how many are done where it lasts. Undefined when the user gave
 * up, unless the work gives something all the same.
 */
export function countSteps<Result>(
  count: number,
  work: (steps: Steps) => Promise<Result>,
): Promise<Result | undefined> {
  return workBehind(work, (done, giveUp) => (
    <ProgressDialog done={done} count={count} onCancel={giveUp} />
  ));
}

/** The same with a dialog of one's own, which is told what the work reports. */
export async function workBehind<Result>(
  work: (steps: Steps) => Promise<Result>,
  render: (done: number, giveUp: () => void) => ReactNode,
): Promise<Result | undefined> {
  forgetFailure();
  const done = new ValueCubit(0);
  const giving = new AbortController();
  const { signal } = giving;
  let isOver = false;
  const end = () => {
    isOver = true;
  };
  const working = work({ signal, onProgress: (number) => done.update(number) });
  working.then(end, end);
  await appRouter.show((close) => (
    <Watch done={done} working={working} close={close} render={render} />
  ));
  if (!isOver) giving.abort();
  try {
    return await working;
  } catch (error) {
    if (signal.aborted) return undefined;
    throw error;
  }
}

interface WatchProps {
  done: ValueCubit<number>;
  working: Promise<unknown>;
  close: () => void;
  render: (done: number, giveUp: () => void) => ReactNode;
}

function Watch({ done, working, close, render }: WatchProps) {
  const number = useStateOf(done);
  useEffect(() => {
    const end = () => close();
    working.then(end, end);
  }, [working, close]);
  return render(number, close);
}

/** Says how far something is, and lets the user give it up. */
export function ProgressDialog(props: { done: number; count: number; onCancel: () => void }) {
  const tr = useL10n();
  return (
    <Dialog isDismissable={false} isLate>
      <div className={styles.column}>
        <IndicatorLoading />
        <Heading slot="title" className={styles.heading}>
          {tr.loading}
        </Heading>
        <p className={styles.description}>
          <bdi>{`${props.done}/${props.count}`}</bdi>
        </p>
        <Button look="outlined" onClick={() => props.onCancel()}>
          {tr.cancel}
        </Button>
      </div>
    </Dialog>
  );
}
