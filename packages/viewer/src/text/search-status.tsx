import { useSyncExternalStore } from "react";
import styles from "./search-status.module.css";
import type { TextSearch } from "./text-search.ts";

/** Says what a search has found to those who don't see the marks. */
export function SearchStatus({ search }: { readonly search: TextSearch }) {
  const text = useSyncExternalStore(search.subscribe, () => {
    if (!search.isComplete) return "";
    return search.count > 0 ? `Match ${search.currentIndex} of ${search.count}` : "No matches";
  });
  return (
    <div role="status" className={styles.status}>
      {text}
    </div>
  );
}
