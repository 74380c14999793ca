import { Icon } from "../elements/icons/icon.tsx";
import { useL10n } from "../l10n/l10n.ts";
import styles from "./pdf-bottom-bar.module.css";

const items = ["page", "share"] as const;

/** What can be done with the open document. */
export type PdfBottomBarType = (typeof items)[number];

export function PdfBottomBar({ onTap }: { onTap: (type: PdfBottomBarType) => void }) {
  const tr = useL10n();
  return (
    <div className={styles.bar}>
      {items.map((type) => (
        <button key={type} type="button" className={styles.item} onClick={() => onTap(type)}>
          <Icon name={type} />
          <span>{tr[type]}</span>
        </button>
      ))}
    </div>
  );
}
