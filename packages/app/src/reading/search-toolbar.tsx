import { PdfTextSearchResult, type PdfViewerController } from "@paperlon/viewer";
import { type KeyboardEvent, useRef, useState, useSyncExternalStore } from "react";
import { BackButton } from "../elements/custom-app-bar.tsx";
import { IconButton } from "../elements/icon-button.tsx";
import { InputSearch } from "../elements/input-search.tsx";
import { Spoken } from "../elements/spoken.tsx";
import { useL10n } from "../l10n/l10n.ts";
import styles from "./search-toolbar.module.css";

interface SearchToolbarProps {
  controller: PdfViewerController;
  onFocus: () => void;
  onChange: (text: string) => void;
  /** The user has ended the search. */
  onClear: () => void;
}

/** The way back, and a search through the open document. */
export function SearchToolbar({ controller, onFocus, onChange, onClear }: SearchToolbarProps) {
  const tr = useL10n();
  const [result, setResult] = useState(() => new PdfTextSearchResult());
  const position = useSyncExternalStore(
    result.subscribe,
    () =>
      result.hasSearchResult && `${result.currentOccurrenceIndex} - ${result.totalSearchTextCount}`,
  );
  const isWaiting = useSyncExternalStore(
    result.subscribe,
    () => result.isSearching && !result.hasSearchResult,
  );
  const next = useRef<HTMLButtonElement>(null);
  const [endedCount, setEndedCount] = useState(0);

  const search = (text: string) => {
    onChange(text);
    if (text) setResult(controller.searchText(text));
    else result.clear();
  };
  const endByKey = (event: KeyboardEvent) => {
    // The browser itself empties the field that has the focus.
    if (event.key !== "Escape" || !position || event.target instanceof HTMLInputElement) return;
    // It would also close the document.
    event.preventDefault();
    setEndedCount(endedCount + 1);
    search("");
    onClear();
  };
  return (
    <search className={styles.bar} onFocus={onFocus} onKeyDown={endByKey}>
      <BackButton />
      <InputSearch
        key={endedCount}
        look="plain"
        onChange={search}
        // The same key goes on through the matches.
        onSubmit={() => next.current?.focus()}
        onClear={onClear}
      />
      <span className={styles.position} role="status">
        {/* A browser that translates the page puts others in place of texts, and no text of ours could go then. */}
        {position && <span>{position}</span>}
        {isWaiting && (
          <span className={styles.waiting}>
            <Spoken>{tr.loading}</Spoken>
          </span>
        )}
      </span>
      {position && (
        <>
          <IconButton
            icon="arrowUp"
            size={28}
            label={tr.previousMatch}
            onClick={() => result.previousInstance()}
          />
          <IconButton
            ref={next}
            icon="arrowDown"
            size={28}
            label={tr.nextMatch}
            onClick={() => result.nextInstance()}
          />
        </>
      )}
    </search>
  );
}
