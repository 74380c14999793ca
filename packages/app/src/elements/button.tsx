import type { ButtonHTMLAttributes, ReactNode } from "react";
import styles from "./button.module.css";

interface ButtonProps extends ButtonHTMLAttributes<HTMLButtonElement> {
  look?: "filled" | "outlined" | "brand" | "soft" | "faint";
}

/** A button with a text. Several share a `ButtonRow` in equal parts. */
export function Button({ look = "filled", ...attributes }: ButtonProps) {
  return <button type="button" className={`${styles.button} ${styles[look]}`} {...attributes} />;
}

export function ButtonRow({ children }: { children: ReactNode }) {
  return <div className={styles.row}>{children}</div>;
}
