/*
 * Shows an app bar titled with the file name, taken from the path of the route's pdfFile.
 */
import { useScreenView } from "../../analytics/use-screen-view.ts";
import { CustomAppBar } from "../../elements/custom-app-bar.tsx";
import { FileName } from "../../elements/file-name.tsx";
import type { Routes } from "../../navigation/routes.ts";

export function ViewPdfScreen({ pdfFile }: Routes["ViewPdfRoute"]) {
  useScreenView("ViewPdfScreen");
  return <CustomAppBar title={<FileName path={pdfFile.file.path} />} />;
}
