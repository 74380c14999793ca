/*
 * Shows either the request for storage permission or the list header, depending on the state of
 * StoragePermissionCubit.
 */
import { useScreenView } from "../../analytics/use-screen-view.ts";
import { StoragePermissionWidget } from "../../elements/storage-permission-widget.tsx";
import { StoragePermissionCubit } from "../../start/storage-permission-cubit.ts";
import { registry } from "../../state/holders.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { SearchFile } from "../shell/search-file.tsx";

export function BookmarkScreen() {
  useScreenView("BookmarkScreen");
  const isGranted = useStateOf(registry.get(StoragePermissionCubit));
  // Stays below the hooks, because React needs them called in the same order in each render.
  if (!isGranted) return <StoragePermissionWidget />;
  return <SearchFile />;
}
