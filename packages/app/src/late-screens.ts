import { assistantScreens } from "./assistant/screens.ts";
import { editingScreens } from "./editing/index.ts";
import { UninstallScreen } from "./engagement/uninstall/uninstall-screen.tsx";
import { SearchScreen } from "./home/search/search-screen.tsx";
import { DocumentSelectScreen } from "./home/select/document-select-screen.tsx";
import { keepFocus } from "./navigation/keep-focus.ts";
import { ViewFileScreen } from "./reading/view-file-screen.tsx";
import { ViewImageScreen } from "./reading/view-image-screen.tsx";
import { ViewPdfScreen } from "./reading/view-pdf-screen.tsx";
import { FileSuccessScreen } from "./steps/result/file-success-screen.tsx";
import { toolScreens } from "./tools/screens.ts";

/** All that people come to from the first list. */
export const lateScreens = {
  SearchRoute: SearchScreen,
  DocumentSelectRoute: DocumentSelectScreen,
  ViewPdfRoute: ViewPdfScreen,
  ViewFileRoute: ViewFileScreen,
  ViewImageRoute: ViewImageScreen,
  FileSuccessRoute: FileSuccessScreen,
  UninstallRoute: UninstallScreen,
  ...assistantScreens,
  ...editingScreens,
  ...toolScreens,
};

// Before these are there, no row goes.
keepFocus();
