/*
 * Draws a waste bin as static shapes: the body in the light brand colour, the lid in the full one,
 * and strokes for handle and ribs.
 */
import { Picture } from "./icons/picture.tsx";

export function TrashPicture() {
  return (
    <Picture width={50} height={50}>
      <path
        fill="var(--brand-light)"
        d="M10 17h30l-2.3 24.4a5 5 0 0 1-5 4.6H17.3a5 5 0 0 1-5-4.6z"
      />
      <path fill="var(--brand)" d="M8 12h34a2 2 0 0 1 2 2v3H6v-3a2 2 0 0 1 2-2z" />
      <path
        stroke="var(--brand)"
        strokeWidth="3"
        strokeLinecap="round"
        d="M19 11V8a3 3 0 0 1 3-3h6a3 3 0 0 1 3 3v3M20 24l1 14m9-14-1 14"
      />
    </Picture>
  );
}
