import { IndicatorLoading } from "./indicator-loading.tsx";
import styles from "./wait.module.css";

/** Stands on a page that is not ready yet. */
export function Wait() {
  return (
    <div className={styles.wait}>
      <IndicatorLoading />
    </div>
  );
}
