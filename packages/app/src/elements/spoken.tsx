import type { ReactNode } from "react";
import styles from "./spoken.module.css";

/** What screen readers say in place of something that is only seen. */
export function Spoken({ children }: { children: ReactNode }) {
  return <span className={styles.spoken}>{children}</span>;
}
