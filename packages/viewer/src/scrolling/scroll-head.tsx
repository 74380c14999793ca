import { type PointerEvent, useRef, useState, useSyncExternalStore } from "react";
import type { CvPdfViewerState } from "../cv-pdf-viewer-state.ts";
import { GoToPageDialog } from "./go-to-page-dialog.tsx";
import styles from "./scroll-head.module.css";

/** What the head takes of the way along the edge, in pixels. */
const headLength = 48;

/** A pointer that moves less only taps. */
const tapDistance = 4;

interface ScrollHeadProps {
  readonly viewer: CvPdfViewerState;
  readonly canShowScrollStatus: boolean;
}

/** Says at the edge which page is shown. Dragged, it leads through the document, and tapped, to a page. */
export function ScrollHead({ viewer, canShowScrollStatus }: ScrollHeadProps) {
  const { controller } = viewer;
  const top = useSyncExternalStore(controller.subscribe, () => findTop(viewer));
  const pageNumber = useSyncExternalStore(controller.subscribe, () => controller.pageNumber);
  const [isDragging, setDragging] = useState(false);
  const [isAsking, setAsking] = useState(false);
  const grip = useRef({ start: 0, top: 0, isTap: true });
  if (top === undefined) return null;

  const hold = (event: PointerEvent) => {
    if (event.button !== 0) return;
    event.currentTarget.setPointerCapture(event.pointerId);
    grip.current = { start: event.clientY, top, isTap: true };
  };
  const drag = (event: PointerEvent) => {
    if (!event.currentTarget.hasPointerCapture(event.pointerId)) return;
    const distance = event.clientY - grip.current.start;
    if (grip.current.isTap && Math.abs(distance) < tapDistance) return;
    grip.current.isTap = false;
    setDragging(true);
    viewer.scrollTo((grip.current.top + distance) / trackLength(viewer));
  };
  return (
    <>
      <button
        type="button"
        className={styles.head}
        style={{ top }}
        aria-haspopup="dialog"
        // The pages keep the focus, and with it the keys.
        onMouseDown={(event) => event.preventDefault()}
        onPointerDown={hold}
        onPointerMove={drag}
        onLostPointerCapture={() => setDragging(false)}
        onClick={({ detail }) => {
          // A key's click has no pointer, and a drag ends with a click too.
          if (detail > 0 && !grip.current.isTap) return;
          viewer.document!.selection.clear();
          setAsking(true);
        }}
      >
        {pageNumber}
      </button>
      {isDragging && canShowScrollStatus && (
        <div className={styles.status}>{`${pageNumber} of ${controller.pageCount}`}</div>
      )}
      {isAsking && <GoToPageDialog viewer={viewer} onClose={() => setAsking(false)} />}
    </>
  );
}

function trackLength({ viewportSize }: CvPdfViewerState): number {
  return Math.max(1, viewportSize.height - headLength);
}

/** How far down the head stands; undefined where there is nothing to scroll through. */
function findTop(viewer: CvPdfViewerState): number | undefined {
  const { scrollShare } = viewer;
  if (scrollShare === undefined) return undefined;
  return Math.max(1, Math.round(scrollShare * trackLength(viewer)));
}
