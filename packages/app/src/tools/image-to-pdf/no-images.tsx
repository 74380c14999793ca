/*
 * Stands in for the grid while no picture is picked, with a short text below or beside two stacked
 * photo frames.
 */
import { EmptyPlace } from "../../elements/empty-place.tsx";
import { Picture } from "../../elements/icons/picture.tsx";
import { useL10n } from "../../l10n/l10n.ts";

export function NoImages() {
  // The grey frame is drawn first, so that the white one with the landscape lies on top of it.
  return (
    <EmptyPlace text={useL10n().noImage}>
      <Picture width={84} height={84}>
        <rect x="16" y="10" width="58" height="50" rx="8" fill="#f2f2f2" />
        <rect
          x="10"
          y="22"
          width="58"
          height="50"
          rx="8"
          fill="#fff"
          stroke="#d5d5d5"
          strokeWidth="3"
        />
        <circle cx="26" cy="38" r="5" fill="var(--brand-soft)" />
        <path fill="#e4e4e4" d="M14 64l14-14 9 9 13-16 14 18v3a5 5 0 0 1-5 5H19a5 5 0 0 1-5-5z" />
      </Picture>
    </EmptyPlace>
  );
}
