/*
 * Draws an icon of two overlapping sheets, with a plus sign on the front one.
 */
import { Picture } from "../../elements/icons/picture.tsx";

/** Two sheets that become one. */
export function MergeIcon() {
  // The front sheet's outline has the colour of the background, which leaves a thin gap between
  // the sheets.
  return (
    <Picture width={42} height={42}>
      <rect width="42" height="42" rx="12" fill="#fdeae8" />
      <path fill="#f7a49c" d="M10 12a3 3 0 0 1 3-3h9l5 5v12a3 3 0 0 1-3 3H13a3 3 0 0 1-3-3z" />
      <path
        fill="#ef2e1d"
        d="M16 17a3 3 0 0 1 3-3h8l5 5v11a3 3 0 0 1-3 3H19a3 3 0 0 1-3-3z"
        stroke="#fdeae8"
        strokeWidth="1.5"
      />
      <path stroke="#fff" strokeWidth="2.2" strokeLinecap="round" d="M24 20.5v7M20.5 24h7" />
    </Picture>
  );
}
