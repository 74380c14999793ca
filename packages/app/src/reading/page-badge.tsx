import type { PdfViewerController } from "@paperlon/viewer";
import { useCallback, useSyncExternalStore } from "react";
import styles from "./page-badge.module.css";

/** Where the reader is: the current page and how many there are. */
export function PageBadge({ controller }: { controller: PdfViewerController }) {
  const listen = useCallback(
    (listener: () => void) => {
      controller.addListener(listener);
      return () => controller.removeListener(listener);
    },
    [controller],
  );
  const position = useSyncExternalStore(
    listen,
    () => controller.pageCount > 0 && `${controller.pageNumber}/${controller.pageCount}`,
  );
  return position && <div className={styles.badge}>{position}</div>;
}
