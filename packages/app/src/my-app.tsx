import { I18nProvider } from "react-aria-components";
import { type Offers, OffersContext } from "./documents/tool.ts";
import { editingScreens } from "./editing/index.ts";
import { LoadingOverlayView } from "./elements/loading-overlay.tsx";
import { Toasts } from "./elements/toast.tsx";
import { SearchScreen } from "./home/search/search-screen.tsx";
import { DocumentSelectScreen } from "./home/select/document-select-screen.tsx";
import { ShellScreen } from "./home/shell-screen.tsx";
import { useL10n } from "./l10n/l10n.ts";
import { RouterView } from "./navigation/router-view.tsx";
import type { Screens } from "./navigation/routes.ts";
import { ViewFileScreen } from "./reading/view-file-screen.tsx";
import { ViewImageScreen } from "./reading/view-image-screen.tsx";
import { ViewPdfScreen } from "./reading/view-pdf-screen.tsx";
import { SplashScreen } from "./start/splash-screen.tsx";
import { FileSuccessScreen } from "./steps/result/file-success-screen.tsx";
import { toolScreens, tools } from "./tools/index.ts";

const screens: Screens = {
  SplashRoute: SplashScreen,
  ShellRoute: ShellScreen,
  SearchRoute: SearchScreen,
  DocumentSelectRoute: DocumentSelectScreen,
  ViewPdfRoute: ViewPdfScreen,
  ViewFileRoute: ViewFileScreen,
  ViewImageRoute: ViewImageScreen,
  FileSuccessRoute: FileSuccessScreen,
  ...editingScreens,
  ...toolScreens,
};

const offers: Offers = { assistant: [], tools, settings: [] };

/** The root of all views: what the router has open, and what lies above it. */
export function MyApp() {
  return (
    <I18nProvider locale={useL10n().languageTag}>
      <OffersContext value={offers}>
        <RouterView screens={screens} />
      </OffersContext>
      <LoadingOverlayView />
      <Toasts />
    </I18nProvider>
  );
}
