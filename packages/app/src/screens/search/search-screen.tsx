/*
 * Lays out a bar with a way back and a search input, above the view for empty data. The input is
 * asked to take the focus, so that typing can start without a tap.
 */
import { useState } from "react";
import { useScreenView } from "../../analytics/use-screen-view.ts";
import { BackButton } from "../../elements/custom-app-bar.tsx";
import { EmptyData } from "../../elements/empty-data.tsx";
import { InputSearch } from "../../elements/input-search.tsx";
import styles from "./search-screen.module.css";

export function SearchScreen() {
  useScreenView("SearchScreen");
  const [, setQuery] = useState("");
  return (
    <div>
      <header className={styles.bar}>
        <BackButton />
        <InputSearch onChange={setQuery} autoFocus />
      </header>
      <EmptyData />
    </div>
  );
}
