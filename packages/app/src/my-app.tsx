/*
 * Draws the router's screens inside the offers context, with the loading overlay and the toasts
 * beside them, so that these two don't depend on which page is open. The component library gets
 * the language tag of the current messages.
 */
import { useEffect } from "react";
import { I18nProvider } from "react-aria-components";
import { AssistantButton } from "./assistant/assistant-button.tsx";
import { assistantTools } from "./assistant/assistant-tools.ts";
import { afterFirstScan } from "./documents/store/scans.ts";
import { type Offers, OffersContext } from "./documents/tool.ts";
import { LoadingOverlayView } from "./elements/loading-overlay.tsx";
import { Toasts } from "./elements/toast.tsx";
import { engagementSettings } from "./engagement/settings.ts";
import { useL10n } from "./l10n/l10n.ts";
import { RouterView } from "./navigation/router-view.tsx";
import { LateScreen, loadScreensSoon, screens } from "./screens.tsx";
import { languageSetting } from "./start/language-setting.ts";
import { tools } from "./tools/index.ts";

/**
 * Made once, outside the component: a new object at each draw would redraw all that read the
 * context.
 */
const offers: Offers = {
  assistant: assistantTools,
  AssistantButton,
  tools,
  settings: [languageSetting, ...engagementSettings],
};

/** The root of all views: what the router has open, and what lies above it. */
export function MyApp() {
  // The empty list keeps later redraws from asking again.
  useEffect(() => afterFirstScan(loadScreensSoon), []);
  return (
    <I18nProvider locale={useL10n().languageTag}>
      <OffersContext value={offers}>
        <RouterView screens={screens} placeholder={<LateScreen />} />
      </OffersContext>
      <LoadingOverlayView />
      <Toasts />
    </I18nProvider>
  );
}
