import type { ButtonHTMLAttributes, ReactNode } from "react";
import styles from "./button.module.css";
import { Icon } from "./icons/icon.tsx";
import type { IconName } from "./icons/shapes.tsx";

interface ButtonProps extends ButtonHTMLAttributes<HTMLButtonElement> {
  /** What stands before the text, or above one that is long. */
  icon?: IconName;
  look?: "filled" | "outlined" | "brand" | "faint" | "plain";
}

/** A button with a text. Several share a `ButtonRow` in equal parts. */
export function Button({ look = "filled", icon, children, ...attributes }: ButtonProps) {
  return (
    <button type="button" className={`${styles.button} ${styles[look]}`} {...attributes}>
      {icon && <Icon name={icon} size={20} />}
      {children}
    </button>
  );
}

export function ButtonRow({ children }: { children: ReactNode }) {
  return <div className={styles.row}>{children}</div>;
}
