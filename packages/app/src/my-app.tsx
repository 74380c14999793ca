import { I18nProvider } from "react-aria-components";
import { LoadingOverlayView } from "./elements/loading-overlay.tsx";
import { Toasts } from "./elements/toast.tsx";
import { useL10n } from "./l10n/l10n.ts";
import { RouterView } from "./navigation/router-view.tsx";

/** The root of all views: what the router has open, and what lies above it. */
export function MyApp() {
  return (
    <I18nProvider locale={useL10n().languageTag}>
      <RouterView />
      <LoadingOverlayView />
      <Toasts />
    </I18nProvider>
  );
}
