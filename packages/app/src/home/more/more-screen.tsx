import { advertisements } from "@paperlon/platform";
import { type ReactNode, useEffect } from "react";
import { AnalyticLogger } from "../../analytics/analytic-logger.ts";
import { type AppEvent, HomeEvent } from "../../analytics/app-event.ts";
import { useScreenView } from "../../analytics/use-screen-view.ts";
import { StoragePermissionCubit } from "../../documents/permission/storage-permission-cubit.ts";
import { StoragePermissionWidget } from "../../documents/permission/storage-permission-widget.tsx";
import { Global } from "../../global.ts";
import { useL10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { registry } from "../../state/holders.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { MergeIcon } from "../../tools/merge-pdf/merge-icon.tsx";
import { BottomTabCubit } from "../bottom-tab-cubit.ts";
import { ShellDocumentTabCubit } from "../lists/tab-cubits.ts";
import styles from "./more-screen.module.css";

/** What the application can do beside showing documents. */
export function MoreScreen() {
  useScreenView("MoreScreen");
  const tr = useL10n();
  const isGranted = useStateOf(registry.get(StoragePermissionCubit));
  const isShown = useStateOf(registry.get(BottomTabCubit)) === "more";
  useEffect(() => advertisements.enableOnResume(true), []);
  useEffect(() => {
    if (isShown) registry.get(ShellDocumentTabCubit).update("all");
  }, [isShown]);
  return (
    <div className={styles.screen}>
      <h1>{tr.more}</h1>
      {isGranted ? (
        <div className={styles.content}>
          <h2>{tr.tools}</h2>
          <div className={styles.tools}>
            <Tool
              icon={<MergeIcon />}
              label={tr.mergePDF}
              event={HomeEvent.user_click_merge_pdf}
              open={() => appRouter.push("MergePdfRoute", { pdfFile: undefined })}
            />
          </div>
        </div>
      ) : (
        <StoragePermissionWidget />
      )}
    </div>
  );
}

interface ToolProps {
  icon: ReactNode;
  label: string;
  event: AppEvent;
  open: () => void;
}

function Tool({ icon, label, event, open }: ToolProps) {
  const start = async () => {
    AnalyticLogger.logEventWithScreen(event);
    if (Global.isFullAds) await advertisements.showInterstitial("interTabMores");
    open();
  };
  return (
    <button type="button" className={styles.tool} onClick={start}>
      {icon}
      <span>{label}</span>
    </button>
  );
}
