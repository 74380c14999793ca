import type { ComponentType } from "react";
import { DocumentSelectScreen } from "../screens/document-select/document-select-screen.tsx";
import { FileSuccessScreen } from "../screens/file-success/file-success-screen.tsx";
import { MergePdfScreen } from "../screens/merge-pdf/merge-pdf-screen.tsx";
import { SearchScreen } from "../screens/search/search-screen.tsx";
import { ShellScreen } from "../screens/shell/shell-screen.tsx";
import { SplashScreen } from "../screens/splash/splash-screen.tsx";
import { ViewPdfScreen } from "../screens/view-pdf/view-pdf-screen.tsx";
import type { Routes } from "./routes.ts";

/** The screen of each route. */
export const routeTable: { readonly [Name in keyof Routes]: ComponentType<Routes[Name]> } = {
  SplashRoute: SplashScreen,
  ShellRoute: ShellScreen,
  SearchRoute: SearchScreen,
  DocumentSelectRoute: DocumentSelectScreen,
  ViewPdfRoute: ViewPdfScreen,
  MergePdfRoute: MergePdfScreen,
  FileSuccessRoute: FileSuccessScreen,
};
