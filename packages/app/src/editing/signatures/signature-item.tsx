/*
 * Shows a row with the picture of a signature and a delete button beside it, in an element that
 * scrolls between the two. Whether the button is uncovered is kept in no React state: the scroll
 * position alone tells it, so moves by finger and by code can't disagree. Choosing and deleting
 * are left to the callbacks of the parent.
 */
import { useRef } from "react";
import { IconButton } from "../../elements/icon-button.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { StrokesView } from "../strokes/strokes-view.tsx";
import { inkOf, type Signature } from "./signature.ts";
import styles from "./signature-item.module.css";

interface SignatureItemProps {
  signature: Signature;
  label: string;
  onSelect: () => void;
  onDelete: () => void;
}

/** A kept signature. The cross, or a swipe, uncovers the button that deletes it. */
export function SignatureItem({ signature, label, onSelect, onDelete }: SignatureItemProps) {
  const tr = useL10n();
  const item = useRef<HTMLDivElement>(null);
  // Without an argument this toggles: the default is worked out at each call, and any offset but 0
  // counts as open, even a half-finished swipe. The blur handler passes true, so that leaving the
  // button covers it whatever the offset.
  const swipe = (isOpen = item.current!.scrollLeft !== 0) => {
    const { firstElementChild, lastElementChild } = item.current!;
    const next = isOpen ? firstElementChild! : lastElementChild!;
    next.scrollIntoView({ behavior: "smooth", block: "nearest" });
  };
  return (
    <div ref={item} className={styles.item}>
      <div className={styles.row}>
        <button type="button" aria-label={label} onClick={onSelect}>
          <SignatureView signature={signature} />
        </button>
        <IconButton
          icon="close"
          size={20}
          label={`${tr.delete}: ${label}`}
          onClick={() => swipe()}
        />
      </div>
      <button
        type="button"
        className={styles.delete}
        // Keys uncover it on their way to the next signature.
        onBlur={() => swipe(true)}
        onClick={onDelete}
      >
        {tr.delete}
      </button>
    </div>
  );
}

function SignatureView({ signature }: { signature: Signature }) {
  const { strokes, area } = inkOf(signature);
  // x and y are negative by the margin of the lines. A signature of 220 by 100 with strokes of
  // width 1 gets lines of 2, so a margin of 1 and the viewBox "-1 -1 222 102".
  const { x, y, width, height } = area;
  return (
    <svg
      // It is made smaller where there is less room, never larger.
      style={{ maxWidth: width, maxHeight: height }}
      viewBox={`${x} ${y} ${width} ${height}`}
      aria-hidden="true"
    >
      <StrokesView strokes={strokes} />
    </svg>
  );
}
