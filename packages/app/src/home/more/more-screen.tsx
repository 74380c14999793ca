import { advertisements } from "@paperlon/platform";
import { useContext, useEffect } from "react";
import { AnalyticLogger } from "../../analytics/analytic-logger.ts";
import { useScreenView } from "../../analytics/use-screen-view.ts";
import { StoragePermissionCubit } from "../../documents/permission/storage-permission-cubit.ts";
import { StoragePermissionWidget } from "../../documents/permission/storage-permission-widget.tsx";
import { type Tool, ToolsContext } from "../../documents/tool.ts";
import { Global } from "../../global.ts";
import { useL10n } from "../../l10n/l10n.ts";
import { registry } from "../../state/holders.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { BottomTabCubit } from "../bottom-tab-cubit.ts";
import { ShellDocumentTabCubit } from "../lists/tab-cubits.ts";
import styles from "./more-screen.module.css";

/** What the application can do beside showing documents. */
export function MoreScreen() {
  useScreenView("MoreScreen");
  const tr = useL10n();
  const tools = useContext(ToolsContext);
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
            {tools.map((tool) => (
              <ToolButton key={tool.label(tr)} tool={tool} />
            ))}
          </div>
        </div>
      ) : (
        <StoragePermissionWidget />
      )}
    </div>
  );
}

function ToolButton({ tool }: { tool: Tool }) {
  const tr = useL10n();
  const { event: name, startsAtOnce } = tool;
  const start = async () => {
    if (name) AnalyticLogger.logEventWithScreen({ screenName: "HomeScreen", name });
    if (Global.isFullAds && !startsAtOnce) await advertisements.showInterstitial("interTabMores");
    tool.open();
  };
  return (
    <button type="button" className={styles.tool} onClick={start}>
      <tool.picture />
      <span>{tool.label(tr)}</span>
    </button>
  );
}
