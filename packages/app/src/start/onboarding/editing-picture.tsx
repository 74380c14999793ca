/*
 * Draws a static picture of a page with a highlighted line, a text frame with handles, and a
 * signature with its pen. Scene gives the field and Sheet the paper, and everything outside the
 * sheet is placed directly in the field of the scene.
 */
import { Scene } from "./scene.tsx";
import { Sheet } from "./sheet.tsx";

/** A page that is marked, written on and signed. */
export function EditingPicture() {
  // The pen is drawn with its tip at the origin, so its translate says where it writes and its
  // rotation turns it about the tip. The signature ends at 252 240 and the tip stands at 254 238,
  // so the two have to be moved together.
  return (
    <Scene>
      <Sheet fill="var(--brand-soft)" transform="translate(92 72) scale(1.5)">
        <path
          fill="var(--orange)"
          d="M14 39h72a4 4 0 0 1 4 4v8a4 4 0 0 1-4 4H14a4 4 0 0 1-4-4v-8a4 4 0 0 1 4-4z"
        />
        <path
          stroke="#fff"
          strokeWidth="5"
          strokeLinecap="round"
          d="M16 26h34M18 47h64M16 68h68M16 84h68M16 100h44"
        />
      </Sheet>
      <path stroke="var(--blue)" strokeWidth="4" d="M50 180h72v64H50z" fill="var(--white)" />
      <path stroke="var(--blue)" strokeWidth="9" strokeLinecap="round" d="M70 198h32m-16 0v29" />
      <path
        fill="var(--blue)"
        d="M43 173h14v14H43zm72 0h14v14h-14zm-72 64h14v14H43zm72 0h14v14h-14z"
      />
      <rect x="152" y="200" width="156" height="96" rx="18" fill="var(--brand)" />
      <path
        stroke="#fff"
        strokeOpacity="0.5"
        strokeWidth="4"
        strokeLinecap="round"
        d="M172 276h116"
      />
      <path
        stroke="#fff"
        strokeWidth="6"
        strokeLinecap="round"
        strokeLinejoin="round"
        d="M174 252c12-6 24-28 18-34-7-5-14 22-8 34 5 8 14-16 20-16 5 0-2 16 4 16s9-16 15-16c5 0-1 16 5 16 7 0 10-10 24-12"
      />
      <g transform="translate(254 238) rotate(38)">
        <path fill="var(--ink)" d="M0 0l-5-16h10z" />
        <path fill="var(--white)" d="M-5-16l-7-20h24l-7 20z" />
        <path fill="var(--orange)" d="M-12-36v-84a8 8 0 0 1 8-8h8a8 8 0 0 1 8 8v84z" />
        <path fill="#fff" fillOpacity="0.5" d="M-12-108h24v10h-24z" />
      </g>
    </Scene>
  );
}
