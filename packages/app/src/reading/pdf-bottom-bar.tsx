/*
 * Draws a row of buttons for an open document; the keys of `items` decide their order and, for
 * each button, its icon, translated label and action.
 */
import { BottomSheetItem, BottomSheetRow } from "../elements/bottom-sheet-item.tsx";
import { useL10n } from "../l10n/l10n.ts";
import styles from "./pdf-bottom-bar.module.css";

/** Each with its icon. */
const items = {
  page: "page",
  editPdf: "rename",
  print: "print",
  share: "share",
  more: "menu",
} as const;

/** What can be done with the open document. */
type PdfBottomBarType = keyof typeof items;

/**
 * `Record` asks for an action per key, so a new entry in `items` doesn't compile until the caller
 * passes one.
 */
export function PdfBottomBar({ actions }: { actions: Record<PdfBottomBarType, () => void> }) {
  const tr = useL10n();
  return (
    <div className={styles.bar}>
      <BottomSheetRow>
        {(Object.keys(items) as PdfBottomBarType[]).map((type) => (
          <BottomSheetItem key={type} icon={items[type]} label={tr[type]} onTap={actions[type]} />
        ))}
      </BottomSheetRow>
    </div>
  );
}
