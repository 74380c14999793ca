import { useEffect } from "react";
import { ProgressDialog } from "../../elements/count-steps.tsx";
import { appRouter } from "../../navigation/app-router.ts";
import { useStateOf } from "../../state/use-state-of.ts";
import { chosenPages, type PdfGridCubit, type PdfGridState } from "./pdf-grid-cubit.ts";

/**
 * Shows how many of the selected pages, or of all, have their pictures. True once none is awaited any
 * more, false when the user gives up.
 */
export async function waitForPictures(grid: PdfGridCubit, isAll: boolean): Promise<boolean> {
  if (countPictures(grid.state, isAll).isDone) return true;
  const isDone = await appRouter.show<boolean>((close) => (
    <PictureProgress grid={grid} isAll={isAll} close={close} />
  ));
  return isDone ?? false;
}

function countPictures(state: PdfGridState, isAll: boolean) {
  const pages = chosenPages(state, isAll);
  const made = pages.filter(({ picture }) => picture).length;
  // With one that failed there is nothing to wait for.
  const isDone = made === pages.length || pages.some(({ picture }) => picture === "failed");
  return { made, count: pages.length, isDone };
}

interface PictureProgressProps {
  grid: PdfGridCubit;
  isAll: boolean;
  close: (isDone?: boolean) => void;
}

function PictureProgress({ grid, isAll, close }: PictureProgressProps) {
  const { made, count, isDone } = countPictures(useStateOf(grid), isAll);
  useEffect(() => {
    if (isDone) close(true);
  }, [isDone, close]);
  return <ProgressDialog done={made} count={count} onCancel={() => close()} />;
}
