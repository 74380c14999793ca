import type { PdfSize } from "@paperlon/engine";
import { keepTouches } from "@paperlon/platform";
import { type PointerEvent, useRef, useState, useSyncExternalStore } from "react";
import { useTexts } from "../viewer-texts.ts";
import { GoToPageDialog } from "./go-to-page-dialog.tsx";
import styles from "./scroll-head.module.css";
import type { MovingPosition } from "./view-position.ts";

/** What the head takes of the way along the edge, in pixels. */
const headLength = 48;

/** A pointer that moves less only taps. */
const tapDistance = 4;

interface ScrolledViewer {
  readonly viewportSize: PdfSize;
  /** How much of the way to its end the document is scrolled; undefined for a short one. */
  readonly scrollShare: number | undefined;
  scrollTo(share: number): void;
  jumpToPage(pageNumber: number): void;
}

interface ScrollHeadProps {
  readonly viewer: ScrolledViewer;
  readonly position: MovingPosition;
  /** Told before people are asked for a page. */
  readonly onAsk: () => void;
  readonly canShowScrollStatus: boolean;
}

/** Says at the edge which page is shown. Dragged, it leads through the document, and tapped, to a page. */
export function ScrollHead(props: ScrollHeadProps) {
  const { viewer, position, onAsk, canShowScrollStatus } = props;
  const top = useSyncExternalStore(position.subscribe, () => findTop(viewer));
  const pageNumber = useSyncExternalStore(position.subscribe, () => position.pageNumber);
  const { pageOf } = useTexts();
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
        ref={keepTouches}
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
          onAsk();
          setAsking(true);
        }}
      >
        {pageNumber}
      </button>
      {isDragging && canShowScrollStatus && (
        <div className={styles.status} dir="auto">
          {pageOf(pageNumber, position.pageCount)}
        </div>
      )}
      {isAsking && (
        <GoToPageDialog
          pageCount={position.pageCount}
          onPage={(page) => viewer.jumpToPage(page)}
          onClose={() => setAsking(false)}
        />
      )}
    </>
  );
}

function trackLength({ viewportSize }: ScrolledViewer): number {
  return Math.max(1, viewportSize.height - headLength);
}

/** How far down the head stands; undefined where there is nothing to scroll through. */
function findTop(viewer: ScrolledViewer): number | undefined {
  const { scrollShare } = viewer;
  if (scrollShare === undefined) return undefined;
  return Math.max(1, Math.round(scrollShare * trackLength(viewer)));
}
