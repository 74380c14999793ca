import type { PdfViewerController } from "@paperlon/viewer";
import { useSyncExternalStore } from "react";
import styles from "./page-badge.module.css";

/** Where the reader is: the current page and how many there are. */
export function PageBadge({ controller }: { controller: PdfViewerController }) {
  const position = useSyncExternalStore(
    controller.subscribe,
    () => controller.pageCount > 0 && `${controller.pageNumber}/${controller.pageCount}`,
  );
  return position && <div className={styles.badge}>{position}</div>;
}
