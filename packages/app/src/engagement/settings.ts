/*
 * Builds the settings for rating, sharing and the privacy policy, each with its icon, its event
 * and what opens it. Labels are functions of the translations, since the list is made only once,
 * when the module loads. Whether sharing is offered at all is decided at that moment too.
 */
import { events } from "../analytics/app-event.ts";
import { ShareUtil } from "../documents/actions/share-util.ts";
import type { Setting } from "../documents/tool.ts";
import { openPolicy } from "./open-policy.ts";
import { showRatingDialog } from "./rating/show-rating-dialog.tsx";

const SettingEvent = events("SettingScreen", [
  "user_click_rate",
  "user_click_share",
  "user_click_policy",
]);

const sharing: Setting = {
  label: (tr) => tr.share,
  icon: "share",
  event: SettingEvent.user_click_share,
  open: () => void ShareUtil.shareApp(),
};

/** What people can do for the application, and what it promises them. */
export const engagementSettings: readonly Setting[] = [
  {
    label: (tr) => tr.rate,
    icon: "star",
    event: SettingEvent.user_click_rate,
    open: () => void showRatingDialog(),
  },
  ...(ShareUtil.canShareApp ? [sharing] : []),
  {
    label: (tr) => tr.policy,
    icon: "shield",
    event: SettingEvent.user_click_policy,
    open: () => void openPolicy(),
  },
];
