import type { ReactNode } from "react";
import { AnalyticLogger } from "../../analytics/analytic-logger.ts";
import { CustomAppBar } from "../../elements/custom-app-bar.tsx";
import { IconButton } from "../../elements/icon-button.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { usePageHolder } from "../../navigation/route-context.ts";
import { Advertisement } from "../../placements/advertisement.tsx";
import { useToolBack } from "../use-tool-back.ts";
import styles from "./page-grid-screen.module.css";
import { PageList } from "./page-list.tsx";
import { PdfGridCubit } from "./pdf-grid-cubit.ts";
import { SplitPdfEvent } from "./split-pdf-event.ts";

interface PageGridScreenProps {
  title: string;
  /** What to do with the pages. */
  guide?: string;
  /** The buttons for what can be done with the pages. */
  children: ReactNode;
}

/** The frame of a screen where the user selects pages and puts them in order. */
export function PageGridScreen({ title, guide, children }: PageGridScreenProps) {
  const tr = useL10n();
  const grid = usePageHolder(PdfGridCubit);
  useToolBack();
  return (
    <main className={styles.screen}>
      <CustomAppBar
        title={title}
        onBack={() => AnalyticLogger.logEventWithScreen(SplitPdfEvent.user_click_back_split)}
        actions={
          <IconButton icon="selectList" label={tr.all} onClick={() => grid.toggleSelectAll()} />
        }
      />
      <p className={styles.guide}>{guide}</p>
      <PageList />
      <footer className={styles.footer}>{children}</footer>
      <Advertisement place="bannerAll" />
    </main>
  );
}
