import { DefaultAppChecker, notifications, push } from "@paperlon/platform";
import { showErrorDialog } from "../../elements/error-dialog.tsx";
import { L10n } from "../../l10n/l10n.ts";
import { DocumentSearch } from "../store/document-search.ts";
import { NotificationPermissionDialog } from "./notification-permission-dialog.tsx";

export const PermissionUtil = {
  /** Whether the folder that plays the phone's storage can be read. */
  checkStoragePermission: (): Promise<boolean> => DocumentSearch.isPossible(),

  /** Asks whether to notify the user. The answer may never come, so nothing is to wait for it. */
  async requestPermissionNotificationDefault(): Promise<void> {
    if ((await notifications.requestPermission()) !== "granted") return;
    DefaultAppChecker.showFunctionNotification();
    void push.register();
  },

  /** The same for the shell, which reminds who has refused. */
  async requestNotificationHome(): Promise<void> {
    const { permission } = notifications;
    if (permission === "granted") return;
    if (permission === "default") return PermissionUtil.requestPermissionNotificationDefault();
    if (!(await NotificationPermissionDialog.show())) return;
    // No page can open the setting itself.
    await showErrorDialog(L10n.tr.enableNotification, L10n.tr.notificationsBlocked);
  },
};
