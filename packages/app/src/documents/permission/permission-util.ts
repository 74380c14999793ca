import { DefaultAppChecker, notifications, push } from "@paperlon/platform";
import { showErrorDialog } from "../../elements/error-dialog.tsx";
import { Global } from "../../global.ts";
import { L10n } from "../../l10n/l10n.ts";
import { DocumentSearch } from "../store/document-search.ts";
import { NotificationPermissionDialog } from "./notification-permission-dialog.tsx";

export const PermissionUtil = {
  /** Whether the folder that plays the phone's storage can be read. */
  checkStoragePermission: (): Promise<boolean> => DocumentSearch.isPossible(),

  /** Asks whether to notify the user. The answer may never come, so nothing is to wait for it. */
  async requestPermissionNotificationDefault(): Promise<void> {
    Global.isNotificationAsked = true;
    if ((await notifications.requestPermission()) !== "granted") return;
    DefaultAppChecker.showFunctionNotification();
    void push.register();
  },

  /**
   * The same for the shell, once in a run. Who has refused is reminded only where the request is
   * forced: every page that is loaded is a run.
   */
  async requestNotificationHome({ forceRequest = false } = {}): Promise<void> {
    const { permission } = notifications;
    if (permission === "granted" || (Global.isNotificationAsked && !forceRequest)) return;
    if (permission === "default") return PermissionUtil.requestPermissionNotificationDefault();
    if (!forceRequest || !(await NotificationPermissionDialog.show())) return;
    // No page can open the setting itself.
    await showErrorDialog(L10n.tr.enableNotification, L10n.tr.notificationsBlocked);
  },
};
