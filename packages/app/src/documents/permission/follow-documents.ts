import { registry } from "../../state/holders.ts";
import { reloadDocuments, scanDocuments } from "../store/scans.ts";
import { StoragePermissionCubit } from "./storage-permission-cubit.ts";

/** From now on lists the documents whenever they can be read, whichever screen is open. */
export function followDocuments(): void {
  const permission = registry.get(StoragePermissionCubit);
  const scan = (isGranted: boolean) => isGranted && void scanDocuments();
  scan(permission.state);
  permission.listen(scan);
  // What has changed shows when the user comes back from elsewhere.
  const look = () => permission.state && !document.hidden && void reloadDocuments();
  addEventListener("focus", look);
  document.addEventListener("visibilitychange", look);
}
