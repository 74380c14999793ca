import type { ButtonHTMLAttributes } from "react";
import { IconButton } from "../../elements/icon-button.tsx";
import styles from "./remove-button.module.css";

interface RemoveButtonProps extends ButtonHTMLAttributes<HTMLButtonElement> {
  /** What a screen reader says. */
  label: string;
}

/** Takes a picture away again that was picked. It lies in the picture's corner. */
export function RemoveButton(props: RemoveButtonProps) {
  return <IconButton icon="clean" size={22} className={styles.remove} {...props} />;
}
