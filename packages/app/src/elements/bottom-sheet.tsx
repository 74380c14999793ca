import { keepTouches } from "@paperlon/platform";
import { type PointerEvent, type ReactNode, useRef } from "react";
import { Dialog, Modal, ModalOverlay } from "react-aria-components";
import { appRouter, type OpenRoute } from "../navigation/app-router.ts";
import { useRoute } from "../navigation/route-context.ts";
import { locator } from "./landscape.ts";
import styles from "./overlay.module.css";

interface BottomSheetProps {
  /** What a screen reader calls it, unless a `Heading` with the slot "title" names it. */
  label?: string;
  /** Whether a tap outside closes it, and dragging it down. */
  isDismissable?: boolean;
  /** What lies below stays in sight. */
  isClear?: boolean;
  className?: string;
  /** What stays in sight below the children, however low the screen is. */
  footer?: ReactNode;
  children: ReactNode;
}

/** The frame of a sheet at the bottom of the screen. It is opened with `appRouter.show`. */
export function BottomSheet(props: BottomSheetProps) {
  const { label, isDismissable = true, isClear = false, className = "" } = props;
  const { footer, children } = props;
  const { route, isLeaving } = useRoute();
  const sheet = useRef<HTMLDivElement>(null);
  return (
    <ModalOverlay
      className={`${styles.overlay} ${styles.lowest} ${isClear ? styles.clear : ""}`}
      style={{ zIndex: route.key }}
      isOpen={!isLeaving}
      onOpenChange={() => appRouter.top === route && appRouter.maybePop()}
      isDismissable={isDismissable}
    >
      <Modal ref={sheet} className={`${styles.sheet} ${className}`}>
        <Dialog {...(label && { "aria-label": label })}>
          {isDismissable && (
            <div
              ref={keepTouches}
              className={styles.handle}
              onPointerDown={(event) => drag(event, sheet.current!, route)}
            />
          )}
          <div className={styles.content}>{children}</div>
          {footer && <div className={styles.footer}>{footer}</div>}
        </Dialog>
      </Modal>
    </ModalOverlay>
  );
}

/** In pixels a millisecond: faster than this the sheet closes wherever it is let go. */
const flingSpeed = 0.5;

/** Moves the sheet with the finger, and closes it when it is let go far down or in full swing. */
function drag(event: PointerEvent, sheet: HTMLElement, route: OpenRoute) {
  const { currentTarget, pointerId, nativeEvent } = event;
  const handle = currentTarget as HTMLElement;
  const locate = locator(document.body);
  const { y: start } = locate(nativeEvent);
  handle.setPointerCapture(pointerId);
  const listening = new AbortController();
  const { signal } = listening;
  // A busy page hears of the finger late.
  let last = { y: start, time: nativeEvent.timeStamp, speed: 0 };

  handle.addEventListener("pointermove", move, { signal });
  handle.addEventListener("pointerup", release, { signal });
  handle.addEventListener("pointercancel", settle, { signal });

  function move(event: globalThis.PointerEvent) {
    const { y } = locate(event);
    const time = event.timeStamp;
    last = { y, time, speed: (y - last.y) / Math.max(1, time - last.time) };
    sheet.style.transform = `translateY(${Math.max(0, y - start)}px)`;
  }

  function release({ timeStamp }: Event) {
    const isFar = last.y - start > sheet.offsetHeight / 3;
    const isFlung = last.speed > flingSpeed && timeStamp - last.time < 100;
    if (!isFar && !isFlung) return settle();
    listening.abort();
    // Something may have opened above it.
    if (appRouter.top === route) appRouter.maybePop();
    // It may want to ask first.
    if (appRouter.isOpen(route)) settle();
  }

  function settle() {
    listening.abort();
    sheet.animate({ transform: [sheet.style.transform, "none"] }, { duration: 200 });
    sheet.style.transform = "";
  }
}
