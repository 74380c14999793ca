import { Activity, type ReactNode, useDeferredValue, useEffect } from "react";
import { StoragePermissionCubit } from "../../documents/permission/storage-permission-cubit.ts";
import { StoragePermissionWidget } from "../../documents/permission/storage-permission-widget.tsx";
import { type TabBarType, tabBarTypes } from "../../documents/store/tab-bar-type.ts";
import { type BottomTab, BottomTabCubit } from "../../navigation/bottom-tab-cubit.ts";
import { registry } from "../../state/holders.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { CommonTabBar } from "./common-tab-bar.tsx";
import { SearchFile } from "./search-file.tsx";
import { ShellDocumentTabCubit } from "./tab-cubits.ts";

interface ListPageProps {
  /** The tab of the shell that this page belongs to. */
  tab: BottomTab;
  type: TabBarType;
  onTypeChange: (type: TabBarType) => void;
  /** Makes the list for a kind. */
  children: (type: TabBarType) => ReactNode;
}

/** A page of the shell: its header, and a list for each kind of document. */
export function ListPage({ tab, type, onTypeChange, children }: ListPageProps) {
  const isShown = useStateOf(registry.get(BottomTabCubit)) === tab;
  useEffect(() => {
    if (isShown) registry.get(ShellDocumentTabCubit).update(type);
  }, [isShown, type]);

  // What a swipe can bring in follows a little later. The rest keeps its state until it is needed.
  const settled = useDeferredValue(isShown ? type : undefined, undefined);
  const isGranted = useStateOf(registry.get(StoragePermissionCubit));
  if (!isGranted) return <StoragePermissionWidget />;

  const isLive = (kind: TabBarType) =>
    isShown &&
    (kind === type ||
      (settled && Math.abs(tabBarTypes.indexOf(kind) - tabBarTypes.indexOf(settled)) <= 1));
  return (
    <CommonTabBar header={<SearchFile tab={tab} />} type={type} onTypeChange={onTypeChange}>
      {(kind) => <Activity mode={isLive(kind) ? "visible" : "hidden"}>{children(kind)}</Activity>}
    </CommonTabBar>
  );
}
