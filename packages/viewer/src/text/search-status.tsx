import { useSyncExternalStore } from "react";
import { useTexts } from "../viewer-texts.ts";
import styles from "./search-status.module.css";
import type { TextSearch } from "./text-search.ts";

/** Says what a search has found to those who don't see the marks. */
export function SearchStatus({ search }: { readonly search: TextSearch }) {
  const { match, noMatches } = useTexts();
  const text = useSyncExternalStore(search.subscribe, () => {
    if (!search.isComplete) return "";
    return search.count > 0 ? match(search.currentIndex, search.count) : noMatches;
  });
  return (
    <div role="status" className={styles.status}>
      {text}
    </div>
  );
}
