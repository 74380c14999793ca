/*
 * Draws the recent documents of one kind. The files come from the cubit for that kind,
 * categorizeFiles splits them by period, and each period that has files becomes a titled section,
 * in the order of periods. A sample row fills in where today has nothing.
 */
import { useMemo } from "react";
import { useScreenView } from "../../analytics/use-screen-view.ts";
import { valueCubit } from "../../documents/all-file-cubit.ts";
import { ItemFolderWidget, SampleRow } from "../../documents/list/item-folder-widget.tsx";
import { rowActions } from "../../documents/list/row-actions.ts";
import { Scroller } from "../../documents/list/scroller.tsx";
import { HasScannedCubit, reloadDocuments } from "../../documents/scans.ts";
import type { TabBarType } from "../../documents/tab-bar-type.ts";
import { useL10n } from "../../l10n/l10n.ts";
import { registry } from "../../state/holders.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { categorizeFiles, periods } from "./categorize-files.ts";
import styles from "./tab-recent-widget.module.css";

/**
 * Made once when the module loads, so the rows of all tabs share the same actions.
 */
const actions = rowActions();

/** The newest documents of a kind, by how long ago they were changed or opened. */
export function TabRecentWidget({ tabBarType }: { tabBarType: TabBarType }) {
  useScreenView("TabRecentWidget");
  const tr = useL10n();
  const files = useStateOf(valueCubit(tabBarType));
  const hasScanned = useStateOf(registry.get(HasScannedCubit));
  // Grouped again only when files is another value, not when just the scan state or the language
  // changes.
  const sections = useMemo(() => categorizeFiles(files), [files]);

  // Before a scan is noted, hasScanned is false and React draws nothing for it, so the sample
  // doesn't flash up ahead of the user's own files.
  if (files.length === 0) return hasScanned && <SampleRow type={tabBarType} />;
  return (
    <Scroller onRefresh={reloadDocuments}>
      {sections.today.length === 0 && <SampleRow type={tabBarType} />}
      {periods
        .filter((period) => sections[period].length > 0)
        .map((period) => (
          <section key={period} aria-label={tr[period]}>
            <h2 className={styles.period}>{tr[period]}</h2>
            {sections[period].map((file) => (
              <ItemFolderWidget key={file.id} fileModel={file} {...actions} />
            ))}
          </section>
        ))}
    </Scroller>
  );
}
