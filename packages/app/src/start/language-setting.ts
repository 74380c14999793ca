/*
 * Describes the settings entry that leads to the language page.
 */
import { events } from "../analytics/app-event.ts";
import type { Setting } from "../documents/tool.ts";
import { appRouter } from "../navigation/app-router.ts";

const SettingEvent = events("SettingScreen", ["user_click_language"]);

export const languageSetting: Setting = {
  // Takes the texts as an argument, so the label isn't fixed when the module loads.
  label: (tr) => tr.language,
  icon: "globe",
  event: SettingEvent.user_click_language,
  open: () => void appRouter.push("LanguageRoute", { isFirst: false }),
};
