/*
 * Takes the user from choosing a PDF to pictures of its pages, either as the page grid gives them
 * or joined into one long picture. The choice screen pushes the preview route with the chosen PDF,
 * and the long-picture flag travels along in the route's values. On the preview, both buttons call
 * convert, which waits for the grid's pictures, joins them in a task if the flag asks for it, and
 * opens the success screen. A failure is logged and reported, and the preview stays.
 */
import { TaskRunner } from "@paperlon/platform";
import { useScreenView } from "../../analytics/use-screen-view.ts";
import { reportFailure } from "../../documents/actions/document-actions.ts";
import type { FileModel } from "../../documents/store/file-model.ts";
import { Button } from "../../elements/button.tsx";
import { countSteps } from "../../elements/count-steps.tsx";
import { useL10n } from "../../l10n/l10n.ts";
import { logger } from "../../logger.ts";
import { appRouter } from "../../navigation/app-router.ts";
import type { Routes } from "../../navigation/routes.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { PageGridScreen } from "../../steps/page-grid/page-grid-screen.tsx";
import { usePages } from "../../steps/page-grid/use-pages.ts";
import { waitForPictures } from "../../steps/page-grid/wait-for-pictures.tsx";
import { PdfChoiceScreen } from "../../steps/picker/pdf-choice-screen.tsx";
import type { toolTasks } from "../tasks.ts";

/**
 * Merges into the shared Routes interface, from which both screens below take the type of their
 * props.
 */
declare module "../../navigation/routes.ts" {
  interface Routes {
    PdfToImageRoute: {
      /** All pages come into one picture. */
      isLongImage: boolean;
    };
    PdfToImagePreviewRoute: { pdfModel: FileModel; isLong: boolean };
  }
}

const tasks = new TaskRunner<typeof toolTasks>();

/** Lets the user pick the PDF that pictures are made of. */
export function PdfToImageScreen({ isLongImage: isLong }: Routes["PdfToImageRoute"]) {
  useScreenView("PdfToImageScreen");
  return (
    <PdfChoiceScreen
      title={useL10n().pdfToImages}
      onTap={(pdfModel) => appRouter.push("PdfToImagePreviewRoute", { pdfModel, isLong })}
    />
  );
}

/** Makes pictures of some pages of a PDF, or of all. */
export function PdfToImagePreviewScreen(props: Routes["PdfToImagePreviewRoute"]) {
  useScreenView("PdfToImagePreviewScreen");
  const { pdfModel, isLong } = props;
  const tr = useL10n();
  const grid = usePages(pdfModel);
  const { pages } = useStateOf(grid);
  const isSelected = pages.some((page) => page.isSelected);

  const convert = async (isAll: boolean) => {
    // The buttons change only their look when there is nothing to convert and can still be
    // clicked, so an empty page list or an empty selection has to end here.
    if (isAll ? pages.length === 0 : !isSelected) return;
    // The grid's pictures must be there before getPictures is called. A false answer ends the
    // conversion without an error.
    if (!(await waitForPictures(grid, isAll))) return;
    try {
      const made = grid.getPictures({ isAll });
      const images = isLong ? await joinPictures(made) : made;
      // Only joining can give nothing here, when the user gives up, and that is not reported as a
      // failure.
      if (!images) return;
      // After all pages, the preview stays underneath and Back leads to it. After a selection, the
      // success screen takes its place.
      appRouter[isAll ? "push" : "replace"]("FileSuccessRoute", {
        title: tr.convertedSuccess,
        pictures: { images, isLong },
        isAbove: isAll,
      });
    } catch (error) {
      logger.error("No pictures were made", error);
      reportFailure([pdfModel.file.path], error);
    }
  };
  return (
    <PageGridScreen title={tr.previewConvert} guide={tr.selectPagesToConvert}>
      <Button look={pages.length > 0 ? "brand" : "outlined"} onClick={() => convert(true)}>
        {tr.convertAll}
      </Button>
      <Button look={isSelected ? "filled" : "faint"} onClick={() => convert(false)}>
        {tr.convertSelect}
      </Button>
    </PageGridScreen>
  );
}

/** Nothing when the user gives up. */
async function joinPictures(images: readonly Blob[]): Promise<readonly Blob[] | undefined> {
  // The total is the number of pictures, because mergeImages reports after each one: three
  // pictures give 1, 2 and 3.
  const long = await countSteps(images.length, (steps) => tasks.run("mergeImages", images, steps));
  // Wrapped in a list so that convert handles one long picture like many single ones. Undefined
  // passes through as it is.
  return long && [long];
}
