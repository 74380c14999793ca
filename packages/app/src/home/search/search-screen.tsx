/*
 * Searches while the user types. The files of AllFileCubit are sorted first, findFiles then picks
 * from them by the query, and the result goes to the count, which is announced as a status, and to
 * the list or the empty picture. Picking keeps the order, so what is found stands as the user
 * sorted it.
 */
import { useMemo, useState } from "react";
import { SearchEvent } from "../../analytics/app-event.ts";
import { useScreenView } from "../../analytics/use-screen-view.ts";
import { EmptyData } from "../../documents/rows/empty-data.tsx";
import { FileList } from "../../documents/rows/file-list.tsx";
import { ItemFolderWidget } from "../../documents/rows/item-folder-widget.tsx";
import { useSorted } from "../../documents/rows/use-sorted.ts";
import { rowActions } from "../../documents/sheets/row-actions.ts";
import { AllFileCubit } from "../../documents/store/all-file-cubit.ts";
import type { TabBarType } from "../../documents/store/tab-bar-type.ts";
import { BackButton } from "../../elements/custom-app-bar.tsx";
import { InputSearch } from "../../elements/input-search.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { Advertisement } from "../../placements/advertisement.tsx";
import { registry } from "../../state/holders.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { findFiles } from "./find-files.ts";
import styles from "./search-screen.module.css";

/**
 * Merges SearchRoute into the shared Routes interface, with the argument that SearchFile passes
 * when it pushes the route. It serves the type checker alone and leaves nothing at run time.
 */
declare module "../../navigation/routes.ts" {
  interface Routes {
    SearchRoute: { tabBarType: TabBarType };
  }
}

const actions = rowActions({
  open: SearchEvent.user_open_file_search,
  more: SearchEvent.user_click_icon_additional_options,
  bookmark: SearchEvent.user_click_icon_bookmark,
});

/** Finds documents of every kind by their names. */
export function SearchScreen() {
  useScreenView("SearchScreen");
  const tr = useL10n();
  // Sorting comes before searching for two reasons: a new query does not change what is sorted,
  // and the suggestions depend on the order. Of 40 documents, an empty query shows the first 5 as
  // sorted, not 5 of the store's order sorted afterwards.
  const files = useSorted(useStateOf(registry.get(AllFileCubit)));
  // A query of spaces alone counts as empty in findFiles, so it still shows the suggestions.
  const [query, setQuery] = useState("");
  const found = useMemo(() => findFiles(files, query), [files, query]);
  return (
    <div className={styles.screen}>
      <header className={styles.bar}>
        <BackButton />
        <InputSearch onChange={setQuery} autoFocus />
      </header>
      <p className={styles.count} role="status">
        {found.length > 0 && tr.valueResults(found.length)}
      </p>
      {found.length === 0 ? (
        <EmptyData />
      ) : (
        // Each text begins at the top of what it finds.
        <FileList key={query} files={found}>
          {(file) => <ItemFolderWidget fileModel={file} {...actions} />}
        </FileList>
      )}
      <Advertisement place="bannerAll" />
    </div>
  );
}
