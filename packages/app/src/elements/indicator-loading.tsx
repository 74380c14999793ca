import styles from "./indicator-loading.module.css";
import { scaled } from "./measures.ts";

/** A sheet of paper that is written on for as long as something takes. */
export function IndicatorLoading() {
  return (
    <svg style={scaled(100, 100)} viewBox="0 0 100 100" fill="none" aria-hidden="true">
      <rect x="22" y="12" width="56" height="76" rx="10" fill="#fdeae8" />
      <g stroke="#ef2e1d" strokeWidth="5" strokeLinecap="round">
        <path className={styles.line} pathLength="1" d="M35 35h30" />
        <path className={styles.line} pathLength="1" d="M35 50h30" />
        <path className={styles.line} pathLength="1" d="M35 65h18" />
      </g>
    </svg>
  );
}
