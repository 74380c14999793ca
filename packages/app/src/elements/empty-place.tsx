import type { ReactNode } from "react";
import styles from "./empty-place.module.css";

/** Says that there is nothing, where something would be. The children are a picture of that. */
export function EmptyPlace({ text, children }: { text?: string; children: ReactNode }) {
  return (
    <div className={styles.empty}>
      {children}
      {text && <p>{text}</p>}
    </div>
  );
}
