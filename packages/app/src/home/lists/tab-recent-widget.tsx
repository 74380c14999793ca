/*
 * Shows the documents of one kind under a heading for each period. categorizeFiles divides the
 * files of the store into lists keyed by period, and those that hold something become sections in
 * the order that periods gives.
 */
import { useMemo } from "react";
import { useScreenView } from "../../analytics/use-screen-view.ts";
import { ItemFolderWidget, SampleRow } from "../../documents/rows/item-folder-widget.tsx";
import { Scroller } from "../../documents/rows/scroller.tsx";
import { rowActions } from "../../documents/sheets/row-actions.ts";
import { valueCubit } from "../../documents/store/all-file-cubit.ts";
import { HasScannedCubit, reloadDocuments } from "../../documents/store/scans.ts";
import type { TabBarType } from "../../documents/store/tab-bar-type.ts";
import { useL10n } from "../../l10n/l10n.ts";
import { registry } from "../../state/holders.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { categorizeFiles, periods } from "./categorize-files.ts";
import styles from "./tab-recent-widget.module.css";

/**
 * Made without events of its own, unlike the actions of the document and bookmark lists.
 */
const actions = rowActions();

/** The newest documents of a kind, by how long ago they were changed or opened. */
export function TabRecentWidget({ tabBarType }: { tabBarType: TabBarType }) {
  useScreenView("TabRecentWidget");
  const tr = useL10n();
  const files = useStateOf(valueCubit(tabBarType));
  const hasScanned = useStateOf(registry.get(HasScannedCubit));
  const sections = useMemo(() => categorizeFiles(files), [files]);

  // Files that are already known are shown without waiting for the scan; only an empty store
  // waits.
  if (files.length === 0 && !hasScanned) return;
  // The sample depends on today alone. With nothing from today and three older documents, it
  // stands above the sections that hold those three.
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
