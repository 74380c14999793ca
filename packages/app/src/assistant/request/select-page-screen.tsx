/*
 * Holds the two steps before the assistant is asked: picking a PDF and choosing its pages. The
 * first passes the file on to the second as a route argument, and the second passes file, choice
 * and grid on to the details. The flag isAITranslate travels through both unchanged.
 */
import { useScreenView } from "../../analytics/use-screen-view.ts";
import type { FileModel } from "../../documents/store/file-model.ts";
import { Button } from "../../elements/button.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import type { Routes } from "../../navigation/routes.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { PageGridScreen } from "../../steps/page-grid/page-grid-screen.tsx";
import { usePages } from "../../steps/page-grid/use-pages.ts";
import { PdfChoiceScreen } from "../../steps/picker/pdf-choice-screen.tsx";

declare module "../../navigation/routes.ts" {
  interface Routes {
    AIFilePickerRoute: { isAITranslate: boolean };
    SelectPageRoute: { pdfModel: FileModel; isAITranslate: boolean };
  }
}

/** Lets the user pick the PDF that the assistant is to read. */
export function AIFilePickerScreen({ isAITranslate }: Routes["AIFilePickerRoute"]) {
  useScreenView("PdfFilePickerScreen");
  return (
    <PdfChoiceScreen
      title={useL10n().selectFile}
      onTap={(pdfModel) => appRouter.push("SelectPageRoute", { pdfModel, isAITranslate })}
    />
  );
}

/** Lets the user choose the pages that the assistant is to read, and their order. */
export function SelectPageScreen({ pdfModel, isAITranslate }: Routes["SelectPageRoute"]) {
  useScreenView("SelectPageScreen");
  const tr = useL10n();
  const grid = usePages(pdfModel, () => appRouter.maybePop());
  const { pages } = useStateOf(grid);
  // Keeps the order of the grid: if it shows the pages 2, 0, 1 and the first two are selected,
  // this gives [2, 0].
  const pageIndexes = pages.filter((page) => page.isSelected).map(({ pageIndex }) => pageIndex);
  const goOn = () => {
    // The button only looks faint while nothing is selected and still reacts, so an empty choice
    // has to stop here.
    if (pageIndexes.length === 0) return;
    // Here pageCount counts the whole grid, not the selection: three of ten pages give 10 and
    // three indexes.
    const choice = { ...grid.pdf!, pageCount: pages.length, pageIndexes };
    appRouter.push("AIDetailRoute", { pdfModel, choice, grid, isAITranslate });
  };
  return (
    <PageGridScreen title={tr.selectPage}>
      <Button look={pageIndexes.length > 0 ? "filled" : "faint"} onClick={goOn}>
        {tr.continuePer}
      </Button>
    </PageGridScreen>
  );
}
