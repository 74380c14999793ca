/*
 * Draws a static picture of three sheets standing in a box, using Scene for the field and Sheet
 * for the paper. The marks on each sheet are its children, so they move, turn and grow with it.
 */
import { Scene } from "./scene.tsx";
import { Sheet } from "./sheet.tsx";

/** A box with documents of every kind. */
export function DocumentsPicture() {
  // The box must come after the sheets to hide their feet. The middle one ends at 74 + 132 * 1.1,
  // about 219, while the box begins at 206.
  return (
    <Scene>
      <Sheet fill="var(--blue)" transform="translate(74 104) rotate(-13 50 132) scale(1.1)">
        <path
          stroke="#fff"
          strokeWidth="7"
          strokeLinecap="round"
          d="M18 34h30M18 52h60M18 70h60M18 88h60"
        />
      </Sheet>
      <Sheet fill="var(--green)" transform="translate(176 104) rotate(13 50 132) scale(1.1)">
        <path
          stroke="#fff"
          strokeWidth="7"
          strokeLinecap="round"
          d="M30 50h18m16 0h20M30 68h18m16 0h20M30 86h18m16 0h20"
        />
      </Sheet>
      <Sheet fill="var(--orange)" transform="translate(125 74) scale(1.1)">
        <path
          stroke="#fff"
          strokeWidth="10"
          strokeLinecap="round"
          d="M26 84V68m24 16V48m24 36V58"
        />
      </Sheet>
      <path
        fill="var(--brand)"
        d="M46 222a14 14 0 0 1 14-16h240a14 14 0 0 1 14 16l-12 72a16 16 0 0 1-16 14H74a16 16 0 0 1-16-14z"
      />
      <path stroke="#fff" strokeWidth="9" strokeLinecap="round" d="M152 257h56" />
    </Scene>
  );
}
