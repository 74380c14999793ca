/*
 * Draws the emblem of a finished file as one inline SVG: sparks around a sheet with a folded
 * corner, and a round seal on it. Its one input chooses the mark inside the seal, a downward arrow
 * for a file from elsewhere and a tick otherwise.
 */
import { Picture } from "../../elements/icons/picture.tsx";
import styles from "./file-success-screen.module.css";

interface SuccessPictureProps {
  /** It has come from elsewhere. */
  isDownload: boolean;
}

/** A sheet of paper that has just been finished. */
export function SuccessPicture({ isDownload }: SuccessPictureProps) {
  // Later shapes cover earlier ones, so the seal has to stay last to lie over the sheet's lower
  // right corner. The mark's `pathLength` of 1 makes dash lengths count as fractions of the path,
  // so one style fits both the arrow and the tick.
  return (
    <Picture width={200} height={180}>
      <circle cx="100" cy="90" r="78" fill="var(--brand-light)" />
      <g strokeWidth="5" strokeLinecap="round" className={styles.sparks}>
        <path stroke="var(--orange)" d="M24 40l8 6m-14 44h10m4 50 8-5" />
        <path stroke="var(--blue)" d="M176 40l-8 6m14 44h-10m-4 50-8-5" />
        <path stroke="var(--green)" d="M66 12l4 9m64-9-4 9" />
      </g>
      <path
        fill="#fff"
        stroke="#f3c1bc"
        strokeWidth="2"
        d="M66 38h48l26 26v70a8 8 0 0 1-8 8H66a8 8 0 0 1-8-8V46a8 8 0 0 1 8-8z"
      />
      <path fill="#f3c1bc" d="M114 38l26 26h-18a8 8 0 0 1-8-8z" />
      <path
        stroke="#f0d9d6"
        strokeWidth="6"
        strokeLinecap="round"
        d="M74 74h50M74 90h50M74 106h26"
      />
      <g className={styles.seal}>
        <circle cx="134" cy="128" r="25" fill="var(--brand)" stroke="#fff" strokeWidth="5" />
        <path
          className={styles.tick}
          pathLength="1"
          stroke="#fff"
          strokeWidth="6"
          strokeLinecap="round"
          strokeLinejoin="round"
          d={isDownload ? "M134 116v23m-9-9 9 9 9-9" : "m123 129 8 8 15-17"}
        />
      </g>
    </Picture>
  );
}
