/*
 * Shows the tools and settings that OffersContext supplies, or the request for storage permission
 * while that is not granted. A tool starts through ToolButton, which may first wait for a
 * placement, while a setting logs its event and opens at once. Groups without entries leave out
 * their heading too.
 */
import { useContext, useEffect } from "react";
import { AnalyticLogger } from "../../analytics/analytic-logger.ts";
import { useScreenView } from "../../analytics/use-screen-view.ts";
import { StoragePermissionCubit } from "../../documents/permission/storage-permission-cubit.ts";
import { StoragePermissionWidget } from "../../documents/permission/storage-permission-widget.tsx";
import { OffersContext, type Setting, type Tool } from "../../documents/tool.ts";
import { Icon } from "../../elements/icons/icon.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { BottomTabCubit } from "../../navigation/bottom-tab-cubit.ts";
import { Advertisement } from "../../placements/advertisement.tsx";
import { placements } from "../../placements/placements.ts";
import { registry } from "../../state/holders.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { ShellDocumentTabCubit } from "../lists/tab-cubits.ts";
import styles from "./more-screen.module.css";

/** What the application can do beside showing documents. */
export function MoreScreen() {
  useScreenView("MoreScreen");
  const tr = useL10n();
  const { assistant, tools, settings } = useContext(OffersContext);
  const isGranted = useStateOf(registry.get(StoragePermissionCubit));
  const isShown = useStateOf(registry.get(BottomTabCubit)) === "more";
  // This page has no kinds, so the shared one goes back to all when its tab is chosen. It depends
  // on isShown because the shell keeps a visited page mounted, and an effect of mounting alone
  // would run only the first time. A list page writes its own kind again when it returns.
  useEffect(() => {
    if (isShown) registry.get(ShellDocumentTabCubit).update("all");
  }, [isShown]);
  return (
    <div className={styles.screen}>
      <h1>{tr.more}</h1>
      {isGranted ? (
        <div className={styles.content}>
          <ToolGroup title={tr.aIAssistant} tools={assistant} />
          <Advertisement place="nativeTabMores" />
          <ToolGroup title={tr.tools} tools={tools} />
          <SettingList settings={settings} />
        </div>
      ) : (
        <StoragePermissionWidget />
      )}
    </div>
  );
}

/**
 * Buttons are keyed by their label in the current language, so two tools of one group must not
 * share a label.
 */
function ToolGroup({ title, tools }: { title: string; tools: readonly Tool[] }) {
  const tr = useL10n();
  if (tools.length === 0) return null;
  return (
    <section>
      <h2>{title}</h2>
      <div className={styles.tools}>
        {tools.map((tool) => (
          <ToolButton key={tool.label(tr)} tool={tool} />
        ))}
      </div>
    </section>
  );
}

function ToolButton({ tool }: { tool: Tool }) {
  const tr = useL10n();
  const { event: name, startsAtOnce } = tool;
  // The event is logged before any waiting, so a tap counts even when the tool does not open in
  // the end. Tools without an event log nothing.
  const start = async () => {
    if (name) AnalyticLogger.logEventWithScreen({ screenName: "HomeScreen", name });
    // Remembers which route the tap came from, since the user may go elsewhere while the placement
    // is awaited.
    const asking = appRouter.top;
    if (!startsAtOnce) await placements.show("interTabMores");
    // Opens the tool only if that route is still on top, so it does not appear over another
    // screen. With startsAtOnce nothing is awaited in between.
    if (appRouter.top === asking) tool.open();
  };
  return (
    <button type="button" className={styles.tool} onClick={start}>
      <tool.picture />
      <span>{tool.label(tr)}</span>
    </button>
  );
}

/**
 * Rows are keyed by their icon, so each setting needs one of its own.
 */
function SettingList({ settings }: { settings: readonly Setting[] }) {
  const tr = useL10n();
  if (settings.length === 0) return null;
  return (
    <section>
      <h2>{tr.setting}</h2>
      <div className={styles.settings}>
        {settings.map(({ label, icon, event, open }) => (
          <button
            key={icon}
            type="button"
            onClick={() => {
              AnalyticLogger.logEventWithScreen(event);
              open();
            }}
          >
            <Icon name={icon} size={20} />
            <span>{label(tr)}</span>
            <Icon name="arrowRight" size={20} />
          </button>
        ))}
      </div>
    </section>
  );
}
