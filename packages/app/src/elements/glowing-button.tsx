import type { ComponentProps } from "react";
import styles from "./glowing-button.module.css";
import { Icon } from "./icons/icon.tsx";

/** The one thing to do on a page. Rings go out from it. */
export function GlowingButton({ children, ...attributes }: ComponentProps<"button">) {
  return (
    <button type="button" className={styles.button} {...attributes}>
      <span>{children}</span>
      <Icon name="arrowRight" />
    </button>
  );
}
