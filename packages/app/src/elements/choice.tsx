import type { ReactNode } from "react";
import styles from "./choice.module.css";
import { Icon } from "./icons/icon.tsx";

interface ChoiceProps {
  /** What those have in common of which one is chosen. */
  group: string;
  isChosen: boolean;
  onChoose: () => void;
  className?: string | undefined;
  children: ReactNode;
}

/**
 * One of several choices, with a circle at its end that is filled when it is the chosen one. That one
 * can be chosen again, since what the first tap was for may have failed.
 */
export function Choice({ group, isChosen, onChoose, className = "", children }: ChoiceProps) {
  return (
    <label className={`${styles.choice} ${className}`}>
      {children}
      <input type="radio" name={group} checked={isChosen} onClick={onChoose} onChange={() => {}} />
      <Icon name={isChosen ? "circleFilled" : "circle"} />
    </label>
  );
}
