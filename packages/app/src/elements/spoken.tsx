import type { ComponentProps } from "react";
import styles from "./spoken.module.css";

/** What screen readers say in place of something that is only seen. */
export function Spoken(props: ComponentProps<"span">) {
  return <span className={styles.spoken} {...props} />;
}
