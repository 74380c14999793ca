/*
 * Draws the heading of a list page and its buttons. Search and selection open as routes that
 * receive the kind now listed; selection receives the tab as well, from which it works out the
 * same set of documents.
 */
import { showSortBottomSheet } from "../../documents/sheets/sort-bottom-sheet.tsx";
import { IconButton } from "../../elements/icon-button.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import type { BottomTab } from "../../navigation/bottom-tab-cubit.ts";
import { registry } from "../../state/holders.ts";
import styles from "./search-file.module.css";
import { ShellDocumentTabCubit } from "./tab-cubits.ts";

/** The header of a list page: its name, and the ways to find, order and select documents. */
export function SearchFile({ tab }: { tab: BottomTab }) {
  const tr = useL10n();
  // A function, so that the kind is read at the click. This component does not subscribe to the
  // cubit, and a value read while rendering could be out of date by then.
  const type = () => ({ tabBarType: registry.get(ShellDocumentTabCubit).state });
  const search = () => appRouter.push("SearchRoute", type());
  const select = () => appRouter.push("DocumentSelectRoute", { ...type(), tab });
  return (
    <header className={styles.header}>
      <h1>{tab === "recent" ? tr.recently : tr[tab]}</h1>
      <IconButton icon="search" label={tr.search} onClick={search} />
      <IconButton icon="expandList" label={tr.sortBy} onClick={showSortBottomSheet} />
      <IconButton icon="selectList" label={tr.select} onClick={select} />
    </header>
  );
}
