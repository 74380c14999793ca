/*
 * Leads from choosing a PDF to a new file made of some of its pages. The picker pushes the chosen
 * file to the second route, whose screen shows the pages in a grid and reads the selection from
 * the grid's state. The button hands that grid to split, which turns the selected pages into
 * indexes and lets makeNewFile run the splitPdf task under the name it supplies.
 */
import { TaskRunner } from "@paperlon/platform";
import { AnalyticLogger } from "../../analytics/analytic-logger.ts";
import { useScreenView } from "../../analytics/use-screen-view.ts";
import { reportFailure } from "../../documents/actions/document-actions.ts";
import type { FileModel } from "../../documents/store/file-model.ts";
import { Button } from "../../elements/button.tsx";
import { L10n, useL10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import type { Routes } from "../../navigation/routes.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { PageGridScreen } from "../../steps/page-grid/page-grid-screen.tsx";
import type { PdfGridCubit } from "../../steps/page-grid/pdf-grid-cubit.ts";
import { SplitPdfEvent } from "../../steps/page-grid/split-pdf-event.ts";
import { usePages } from "../../steps/page-grid/use-pages.ts";
import { PdfChoiceScreen } from "../../steps/picker/pdf-choice-screen.tsx";
import { makeNewFile } from "../../steps/result/make-new-file.ts";
import type { toolTasks } from "../tasks.ts";

declare module "../../navigation/routes.ts" {
  interface Routes {
    PdfFilePickerRoute: object;
    SplitPdfRoute: { pdfModel: FileModel };
  }
}

/**
 * The tasks are imported as a type, so this module doesn't pull in the code that does the work.
 */
const tasks = new TaskRunner<typeof toolTasks>();

/** Lets the user pick the PDF whose pages are wanted. */
export function PdfFilePickerScreen() {
  useScreenView("PdfFilePickerScreen");
  return (
    <PdfChoiceScreen
      title={useL10n().splitPDF}
      onTap={(pdfModel) => appRouter.push("SplitPdfRoute", { pdfModel })}
    />
  );
}

/** Makes a new PDF of some pages of another one. */
export function SplitPdfScreen({ pdfModel }: Routes["SplitPdfRoute"]) {
  useScreenView("SplitPdfScreen");
  const tr = useL10n();
  const grid = usePages(pdfModel, () => appRouter.maybePop());
  // This changes the look of the button and doesn't disable it: a tap without a selection still
  // reaches split, which logs it and stops there.
  const isSelected = useStateOf(grid).pages.some((page) => page.isSelected);
  return (
    <PageGridScreen title={tr.splitPDF} guide={tr.selectThePage}>
      <Button look={isSelected ? "filled" : "faint"} onClick={() => split(grid, pdfModel)}>
        {tr.split}
      </Button>
    </PageGridScreen>
  );
}

function split({ state: { pages }, pdf }: PdfGridCubit, { file: { path } }: FileModel): void {
  const { user_click_split_selected, user_click_split_notSelect } = SplitPdfEvent;
  // The order is that of the grid, not of the numbers: pages 2, 0, 1 with 2 and 1 selected give
  // [2, 1].
  const pageIndexes = pages.filter((page) => page.isSelected).map(({ pageIndex }) => pageIndex);
  const isSelected = pageIndexes.length > 0;
  AnalyticLogger.logEventWithScreen(
    isSelected ? user_click_split_selected : user_click_split_notSelect,
  );
  if (!isSelected) return;
  void makeNewFile({
    name: L10n.tr.splitPDF,
    // The page count goes along because splitPdf refuses a document whose count differs from what
    // the grid showed.
    make: (fileName) =>
      tasks.run("splitPdf", { ...pdf!, pageCount: pages.length, pageIndexes, fileName }),
    title: L10n.tr.splitSuccess,
    onFailure: (error) => reportFailure([path], error),
  });
}
