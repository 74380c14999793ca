import type { ComponentProps } from "react";
import styles from "./icon-button.module.css";
import { Icon } from "./icons/icon.tsx";
import type { IconName } from "./icons/shapes.tsx";

interface IconButtonProps extends ComponentProps<"button"> {
  icon: IconName;
  /** What a screen reader says. */
  label: string;
  size?: number;
}

/** A button with an icon alone. It is large enough for a finger, whatever the icon's size. */
export function IconButton({ icon, label, size, className = "", ...attributes }: IconButtonProps) {
  return (
    <button
      type="button"
      className={`${styles.button} ${className}`}
      aria-label={label}
      {...attributes}
    >
      <Icon name={icon} {...(size && { size })} />
    </button>
  );
}
