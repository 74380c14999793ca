/*
 * Draws a file's picture from a single table of looks: the type picks the sheet's colour and
 * letters, and a locked file shows a padlock in place of the letters. The drawing is hidden from
 * screen readers.
 */
import type { TabBarType } from "../../documents/tab-bar-type.ts";
import { scaled } from "../measures.ts";
import styles from "./icon.module.css";

interface FileIconProps {
  type: TabBarType;
  isLocked?: boolean;
  /** The height in design pixels. */
  size?: number;
}

/**
 * `satisfies` makes the compiler demand an entry for every `TabBarType`, so the lookup below needs
 * no fallback.
 */
const looks = {
  all: { colour: "#808080", label: "" },
  pdf: { colour: "#ef2e1d", label: "PDF" },
  word: { colour: "#2066dc", label: "DOC" },
  excel: { colour: "#1c8634", label: "XLS" },
  ppt: { colour: "#ff7700", label: "PPT" },
} satisfies Record<TabBarType, object>;

/** A sheet of paper in the colour of its kind, with a padlock where a password is needed. */
export function FileIcon({ type, isLocked = false, size = 40 }: FileIconProps) {
  // The width is 0.85 of the height, as 34 is of 40 in the view box: the default size gives 34 by
  // 40.
  const { colour, label } = looks[type];
  return (
    <svg
      className={styles.icon}
      style={scaled(size * 0.85, size)}
      viewBox="0 0 34 40"
      aria-hidden="true"
    >
      <path fill={colour} d="M5 0h16.6L34 12.4V35a5 5 0 0 1-5 5H5a5 5 0 0 1-5-5V5a5 5 0 0 1 5-5z" />
      <path fill="#fff" fillOpacity="0.45" d="M21.6 0 34 12.4h-8.4a4 4 0 0 1-4-4z" />
      {isLocked ? (
        <g stroke="#fff" strokeWidth="2.2" fill="none">
          <path d="M12.6 22.5v-3a4.4 4.4 0 0 1 8.8 0v3" />
          <rect x="10.4" y="22.5" width="13.2" height="9.5" rx="2" fill="#fff" stroke="none" />
        </g>
      ) : (
        <text
          x="17"
          y="30"
          fill="#fff"
          textAnchor="middle"
          fontFamily="system-ui, sans-serif"
          fontSize="11"
          fontWeight="700"
        >
          {label}
        </text>
      )}
    </svg>
  );
}
