/*
 * Draws the assistant's pictures as vector shapes inside Picture. Two helpers at the end, star and
 * chineseLetter, compute path data from a middle point and a size, so one shape serves several
 * pictures at different scales. Colours come mostly from CSS variables. Later shapes cover earlier
 * ones, so the order of the elements matters.
 */
import { Picture } from "../elements/icons/picture.tsx";
import styles from "./pictures.module.css";

/** The assistant's sign: stars with four points. */
export function AssistantPicture() {
  return (
    <Picture width={60} height={60}>
      <circle cx="30" cy="30" r="30" fill="var(--brand)" />
      <path fill="#fff" d={star(27, 32, 15)} />
      <path fill="#fff" d={star(42, 18, 7)} />
    </Picture>
  );
}

/** A Latin letter becomes a Chinese one. */
export function TranslatePicture() {
  // The letter's middle, 27 and 26, is that of the front square, which begins at 18 and 17 and is
  // 18 wide and high. Move both together.
  return (
    <Picture width={42} height={42}>
      <rect width="42" height="42" rx="12" fill="var(--brand-light)" />
      <rect x="7" y="8" width="17" height="17" rx="4" fill="var(--brand-soft)" />
      <rect x="18" y="17" width="18" height="18" rx="4" fill="var(--brand)" />
      <g stroke="#fff" strokeWidth="1.7" strokeLinecap="round" strokeLinejoin="round">
        <path d="m11.5 20 3-8 3 8m-5-2.600h4" />
        <path d={chineseLetter(27, 26)} />
      </g>
    </Picture>
  );
}

/** Few lines of many, and the assistant's star. */
export function SummaryPicture() {
  // The star comes last because it overlaps the sheet: it reaches from 20 to 38 across, while the
  // sheet ends at 30.
  return (
    <Picture width={42} height={42}>
      <rect width="42" height="42" rx="12" fill="var(--brand-light)" />
      <rect x="9" y="8" width="21" height="26" rx="4" fill="var(--brand-soft)" />
      <path stroke="#fff" strokeWidth="2" strokeLinecap="round" d="M14 15h11M14 20.500h7M14 26h5" />
      <path fill="var(--brand)" d={star(29, 26, 9)} />
    </Picture>
  );
}

/** Something is said. */
export function FeedbackPicture() {
  // The bubble is one outline. Its tail runs from the lower edge at 22, 28 down to 16, 33.5 and
  // straight up again.
  return (
    <Picture width={42} height={42}>
      <rect width="42" height="42" rx="12" fill="var(--brand-light)" />
      <path
        fill="var(--brand)"
        d="M13 10h16a4 4 0 0 1 4 4v10a4 4 0 0 1-4 4h-7l-6 5.500V28h-3a4 4 0 0 1-4-4V14a4 4 0 0 1 4-4z"
      />
      <path stroke="#fff" strokeWidth="2" strokeLinecap="round" d="M15 16.500h12M15 21.500h7" />
    </Picture>
  );
}

interface WorkPictureProps {
  isTranslate: boolean;
  /** It moves for as long as the assistant works. */
  isWorking?: boolean;
}

/** What the assistant makes of a document. */
export function WorkPicture({ isTranslate, isWorking = false }: WorkPictureProps) {
  // The front card's middle is 125, 80, where the letter is drawn 2.7 times as large. For a
  // summary, the strokes of length .05 become round dots through their line caps and serve as
  // bullets before three lines. The class on the group is the sole thing that isWorking changes.
  return (
    <Picture width={200} height={140}>
      <g className={isWorking ? styles.working : ""}>
        <ellipse cx="100" cy="72" rx="92" ry="62" fill="var(--brand-light)" />
        <rect
          x="40"
          y="20"
          width="72"
          height="96"
          rx="9"
          fill="#fff"
          stroke="#f3c1bc"
          strokeWidth="2"
        />
        <path
          className={styles.text}
          stroke="#f0d9d6"
          strokeWidth="5"
          strokeLinecap="round"
          d="M53 38h46M53 50h46M53 62h38M53 74h46M53 86h46M53 98h26"
        />
        <rect x="90" y="46" width="70" height="68" rx="9" fill="var(--brand)" />
        <g stroke="#fff" strokeWidth="5" strokeLinecap="round" strokeLinejoin="round">
          <path
            d={
              isTranslate
                ? chineseLetter(125, 80, 2.7)
                : "M104 66h.05m11 0h30M104 80h.05m11 0h30M104 94h.05m11 0h18"
            }
          />
        </g>
        <path className={styles.star} fill="var(--orange)" d={star(160, 42, 16)} />
        <path className={styles.star} fill="var(--orange)" d={star(34, 26, 9)} />
      </g>
    </Picture>
  );
}

/** A star with four points around a middle. */
function star(x: number, y: number, size: number): string {
  // Distances of the control points from the middle. Being small against the size, they pull the
  // edges inwards and leave four sharp points.
  const [near, far] = [0.1 * size, 0.35 * size];
  // One curve per entry, each with two control points and an end: right, bottom, left and back to
  // the top. star(42, 18, 7) starts at 42 11, and its first curve is 42.7 15.55 44.45 17.3 49 18.
  const points = [
    `${x + near} ${y - far} ${x + far} ${y - near} ${x + size} ${y}`,
    `${x + far} ${y + near} ${x + near} ${y + far} ${x} ${y + size}`,
    `${x - near} ${y + far} ${x - far} ${y + near} ${x - size} ${y}`,
    `${x - far} ${y - near} ${x - near} ${y - far} ${x} ${y - size}`,
  ];
  return `M${x} ${y - size}${points.map((point) => `C${point}`).join("")}z`;
}

/** The letter that means writing. */
function chineseLetter(x: number, y: number, scale = 1): string {
  // Turns an offset from the middle into a coordinate. With the middle 27, 26 and scale 1, at(0,
  // -6) is "27 20".
  const at = (right: number, down: number) => `${x + right * scale} ${y + down * scale}`;
  // Four strokes: a short one on top, a bar, and two curves that cross below it. The offsets stay
  // within 6 of the middle, so the letter is 12 units wide and high before scaling. The width of
  // the stroke is set by the element around it and doesn't scale.
  return `M${at(0, -6)}L${at(0, -3.5)}M${at(-6, -3.5)}L${at(6, -3.5)}M${at(3.5, -3.5)}Q${at(1, 3)} ${at(-5.5, 6)}M${at(-3.5, -3.5)}Q${at(-1, 3)} ${at(5.5, 6)}`;
}
