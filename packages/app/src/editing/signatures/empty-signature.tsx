/*
 * Shows a text and a drawn picture in place of signatures when there are none.
 */
import { EmptyPlace } from "../../elements/empty-place.tsx";
import { Picture } from "../../elements/icons/picture.tsx";
import { useL10n } from "../../l10n/l10n.ts";

/** Says that no signature is kept. */
export function EmptySignature() {
  // The card stands in the middle of the picture: 15 + 120 leaves 15 of 150 at the right, and 12 +
  // 86 leaves 12 of 110 below.
  return (
    <EmptyPlace text={useL10n().noSignature}>
      <Picture width={150} height={110}>
        <rect x="15" y="12" width="120" height="86" rx="12" fill="#f2f2f2" />
        <path stroke="#d5d5d5" strokeWidth="3" strokeDasharray="7 7" d="M29 80h92" />
        <path
          stroke="var(--brand)"
          strokeWidth="5"
          strokeLinecap="round"
          strokeLinejoin="round"
          d="M32 70c14-6 25-26 21-33-4-6-13 3-11 17 2 13 12 18 18 9 4-6 5-13 9-13s0 12 6 12 6-10 10-10 1 9 7 9c5 0 9-3 15-7"
        />
      </Picture>
    </EmptyPlace>
  );
}
