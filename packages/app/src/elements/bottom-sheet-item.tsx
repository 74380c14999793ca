import type { ReactNode } from "react";
import styles from "./bottom-sheet-item.module.css";
import { Icon } from "./icons/icon.tsx";
import type { IconName } from "./icons/shapes.tsx";

interface BottomSheetItemProps {
  icon: IconName;
  label: string;
  /** For one that stays chosen. */
  isSelected?: boolean;
  onTap: () => void;
}

/** What a bar at the bottom offers: an icon with its name below. */
export function BottomSheetItem({ icon, label, isSelected, onTap }: BottomSheetItemProps) {
  return (
    <button type="button" className={styles.item} aria-pressed={isSelected} onClick={onTap}>
      <Icon name={icon} />
      <span>{label}</span>
    </button>
  );
}

export function BottomSheetRow({ children }: { children: ReactNode }) {
  return <div className={styles.row}>{children}</div>;
}
