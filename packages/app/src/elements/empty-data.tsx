import type { ReactNode } from "react";
import { useL10n } from "../l10n/l10n.ts";
import styles from "./empty-data.module.css";
import { Picture } from "./icons/picture.tsx";

/** Says that there is nothing, where something would be. The children are a picture of that. */
export function EmptyPlace({ text, children }: { text: string; children: ReactNode }) {
  return (
    <div className={styles.empty}>
      {children}
      <p>{text}</p>
    </div>
  );
}

/** Says that there are no documents. */
export function EmptyData() {
  return (
    <EmptyPlace text={useL10n().noDocumentFound}>
      <Picture width={120} height={120}>
        <rect x="30" y="16" width="60" height="84" rx="10" fill="#f2f2f2" />
        <path
          stroke="#d5d5d5"
          strokeWidth="5"
          strokeLinecap="round"
          d="M44 38h32M44 54h32M44 70h18"
        />
        <g className={styles.glass} strokeWidth="6" strokeLinecap="round">
          <circle cx="70" cy="58" r="17" fill="#fff" fillOpacity="0.75" stroke="var(--brand)" />
          <path stroke="var(--brand)" d="m83 71 13 13" />
        </g>
      </Picture>
    </EmptyPlace>
  );
}
