import styles from "./icon.module.css";
import { directed, type IconName, shapes } from "./shapes.tsx";

interface IconProps {
  name: IconName;
  /** In design pixels. It grows with the texts. */
  size?: number;
}

/** An icon in the colour of the text around it. What it means is said by its button or label. */
export function Icon({ name, size = 24 }: IconProps) {
  const side = `calc(${size} * var(--sp))`;
  return (
    <svg
      className={`${styles.icon} ${directed.has(name) ? styles.directed : ""}`}
      style={{ width: side, height: side }}
      viewBox="0 0 24 24"
      fill="none"
      stroke="currentColor"
      strokeWidth="1.7"
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden="true"
    >
      {shapes[name]}
    </svg>
  );
}
