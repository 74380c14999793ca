/*
 * Fills the screen's grid by asking for access to the PDF and handing the result to `prepare`. A
 * failure on the way becomes an error state and a toast, while a refused password closes the
 * screen.
 */
import { useEffect, useEffectEvent } from "react";
import type { FileModel } from "../../documents/store/file-model.ts";
import { showToast } from "../../elements/toast.tsx";
import { explainFailure } from "../../l10n/failures.ts";
import { L10n } from "../../l10n/l10n.ts";
import { logger } from "../../logger.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { usePageHolder, useRoute } from "../../navigation/route-context.ts";
import { askForAccess } from "../ask-for-access.ts";
import { PdfGridCubit } from "./pdf-grid-cubit.ts";

/**
 * The screen's grid with the pages of a PDF. Without its password the screen closes. `onFailure` is
 * told when the PDF can't be opened, which the user knows by then.
 */
export function usePages({ file: { path } }: FileModel, onFailure?: () => void): PdfGridCubit {
  const grid = usePageHolder(PdfGridCubit);
  const { route } = useRoute();
  // An effect event sees the latest `onFailure` without making it a dependency that would run the
  // effect again.
  const fail = useEffectEvent((code: Parameters<typeof explainFailure>[0]) => {
    const { text } = explainFailure(code);
    grid.update({ status: "error", pages: [], error: text });
    showToast(code === "unreachable" ? text : `${L10n.tr.anError}${text}`);
    onFailure?.();
  });
  useEffect(() => {
    const comesUp = () => appRouter.comesUp(route);
    const open = async () => {
      grid.update({ status: "preparing", pages: [] });
      const access = await askForAccess(path, comesUp);
      // The wait may outlast the user's interest, and `maybePop` names no route, so this check has
      // to come first.
      if (!(await comesUp())) return;
      if (access === "refused") return appRouter.maybePop();
      if (typeof access === "string") return fail(access);
      try {
        await grid.prepare(access);
      } catch (error) {
        logger.error("The pages could not be opened", error);
        if (await comesUp()) fail("unknown");
      }
    };
    // `open` sets "preparing" before its first await, so a second run of the effect finds the grid
    // taken and doesn't open the PDF twice.
    if (grid.state.status === "initial") void open();
  }, [grid, path, route]);
  return grid;
}
