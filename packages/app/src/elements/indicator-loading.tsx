import { Picture } from "./icons/picture.tsx";
import styles from "./indicator-loading.module.css";

/** A sheet of paper that is written on for as long as something takes. */
export function IndicatorLoading() {
  return (
    <Picture width={100} height={100}>
      <rect x="22" y="12" width="56" height="76" rx="10" fill="var(--brand-light)" />
      <g stroke="var(--brand)" strokeWidth="5" strokeLinecap="round">
        <path className={styles.line} pathLength="1" d="M35 35h30" />
        <path className={styles.line} pathLength="1" d="M35 50h30" />
        <path className={styles.line} pathLength="1" d="M35 65h18" />
      </g>
    </Picture>
  );
}
