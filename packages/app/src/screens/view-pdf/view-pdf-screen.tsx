import { useScreenView } from "../../analytics/use-screen-view.ts";
import { baseName } from "../../documents/file-name.ts";
import { CustomAppBar } from "../../elements/custom-app-bar.tsx";
import type { Routes } from "../../navigation/routes.ts";

export function ViewPdfScreen({ pdfFile }: Routes["ViewPdfRoute"]) {
  useScreenView("ViewPdfScreen");
  return <CustomAppBar title={<bdi>{baseName(pdfFile.file.path)}</bdi>} />;
}
