import type { ColumnPadding } from "@paperlon/viewer";
import { type ReactNode, type RefObject, useLayoutEffect, useRef, useState } from "react";
import { usePageHolder } from "../navigation/route-context.ts";
import { useStateOf } from "../state/use-state-of.ts";
import styles from "./sliding-bar.module.css";
import { ToggleUiCubit } from "./toggle-ui-cubit.ts";

interface SlidingBarProps {
  edge: "top" | "bottom";
  ref: RefObject<HTMLDivElement | null>;
  /** Stands on the bar and stays when that is gone. */
  rider?: ReactNode;
  children: ReactNode;
}

/** A bar that lies over the document. It is also there while it has the focus of the keyboard. */
export function SlidingBar({ edge, ref, rider, children }: SlidingBarProps) {
  const isShown = useStateOf(usePageHolder(ToggleUiCubit));
  return (
    <div ref={ref} className={`${styles.bar} ${styles[edge]} ${isShown ? "" : styles.hidden}`}>
      <div className={styles.content}>{children}</div>
      {rider && <div className={styles.rider}>{rider}</div>}
    </div>
  );
}

/** Two bars, by what their `SlidingBar` takes, and the room that the first and the last page leave for them. */
export function useBars() {
  const top = useRef<HTMLDivElement>(null);
  const bottom = useRef<HTMLDivElement>(null);
  const [padding, setPadding] = useState<ColumnPadding>();
  useLayoutEffect(() => {
    const bars = [top.current!, bottom.current!] as const;
    const observer = new ResizeObserver(() => {
      setPadding({ top: bars[0].offsetHeight, bottom: bars[1].offsetHeight });
    });
    for (const bar of bars) observer.observe(bar);
    return () => observer.disconnect();
  }, []);
  return { top, bottom, padding };
}
