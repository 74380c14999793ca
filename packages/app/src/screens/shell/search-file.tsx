/*
 * Draws a header whose title follows the selected bottom tab.
 */
import { useL10n } from "../../l10n/l10n.ts";
import { registry } from "../../state/holders.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { BottomTabCubit } from "./bottom-tab-cubit.ts";
import styles from "./search-file.module.css";

/** The header of every list page. */
export function SearchFile() {
  const tr = useL10n();
  const tab = useStateOf(registry.get(BottomTabCubit));
  // A tab's name is also the key of its title, except that "recent" reads tr.recently.
  return (
    <header className={styles.header}>
      <h1>{tab === "recent" ? tr.recently : tr[tab]}</h1>
    </header>
  );
}
