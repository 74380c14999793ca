import type { FileInfo } from "@paperlon/platform";
import type { FileModel } from "../documents/store/file-model.ts";
import type { TabBarType } from "../documents/store/tab-bar-type.ts";

/** Every screen by the name of its route, with what it takes. */
export interface Routes {
  SplashRoute: object;
  ShellRoute: object;
  SearchRoute: { tabBarType: TabBarType };
  DocumentSelectRoute: { tabBarType: TabBarType };
  ViewPdfRoute: {
    pdfFile: FileModel;
    /** The screen took the place of another one, so that leaving it leads to the shell. */
    fromReload: boolean;
  };
  MergePdfRoute: {
    /** The file to begin with, if there is one. */
    pdfFile: FileInfo | undefined;
  };
  FileSuccessRoute: {
    /** What was made or changed. */
    fileModel: FileModel;
    title: string;
  };
}

export type RouteName = keyof Routes;

/** What a route needs to be opened: nothing, when its screen takes nothing. */
export type RouteValues<Name extends RouteName> = object extends Routes[Name]
  ? []
  : [values: Routes[Name]];
