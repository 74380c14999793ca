/*
 * Draws a static picture from a sheet and two speech bubbles, placed by hand in the square field
 * that Scene sets up. It takes no input, and its colours come mostly from the theme's variables.
 */
import { Scene } from "./scene.tsx";
import { Sheet } from "./sheet.tsx";

/**
 * A star around the origin whose tips reach one unit out, so the scale is its radius: scale(30)
 * gives tips 30 units from the point it is moved to.
 */
const sparkle = "M0-1C.12-.2.2-.12 1 0 .2.12.12.2 0 1-.12.2-.2.12-1 0-.2-.12-.12-.2 0-1z";

/** A long text, what it says in short, and the same in another language. */
export function AssistantPicture() {
  // Later shapes cover earlier ones, so the bubbles must follow the sheet. Strokes of length .1
  // show as dots thanks to their round caps.
  return (
    <Scene>
      <Sheet fill="var(--brand-soft)" transform="translate(92 72) scale(1.5)">
        <path
          stroke="#fff"
          strokeWidth="5"
          strokeLinecap="round"
          d="M16 30h36M16 46h68M16 62h68M16 78h68M16 94h44"
        />
      </Sheet>
      <path
        fill="var(--brand)"
        d="M182 186h104a18 18 0 0 1 18 18v62a18 18 0 0 1-18 18h-72l-22 20v-20h-10a18 18 0 0 1-18-18v-62a18 18 0 0 1 18-18z"
      />
      <path
        stroke="#fff"
        strokeWidth="8"
        strokeLinecap="round"
        d="M192 216h.1m20 0h64M192 236h.1m20 0h64M192 256h.1m20 0h36"
      />
      <g fill="var(--orange)">
        <path d={sparkle} transform="translate(278 112) scale(30)" />
        <path d={sparkle} transform="translate(308 152) scale(13)" />
      </g>
      <path
        fill="var(--blue)"
        d="M52 166h76a16 16 0 0 1 16 16v46a16 16 0 0 1-16 16H86l-18 16v-16H52a16 16 0 0 1-16-16v-46a16 16 0 0 1 16-16z"
      />
      <path
        stroke="#fff"
        strokeWidth="5.5"
        strokeLinecap="round"
        strokeLinejoin="round"
        d="m50 224 13-33 13 33m-21-11h16M113 188v6m-16 0h32m-6 0c-3 13-11 23-25 30m5-18c4 8 13 15 24 18"
      />
    </Scene>
  );
}
