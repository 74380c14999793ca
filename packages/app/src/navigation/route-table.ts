import type { ComponentType } from "react";
import { SearchScreen } from "../home/search/search-screen.tsx";
import { DocumentSelectScreen } from "../home/select/document-select-screen.tsx";
import { ShellScreen } from "../home/shell-screen.tsx";
import { ViewPdfScreen } from "../reading/view-pdf-screen.tsx";
import { SplashScreen } from "../start/splash-screen.tsx";
import { MergePdfScreen } from "../tools/merge-pdf/merge-pdf-screen.tsx";
import { FileSuccessScreen } from "../tools/result/file-success-screen.tsx";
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
