/*
 * Prints a PDF after removing its protection, and asks for the password where one is needed. The
 * loading overlay covers the reading and the layout, and steps aside while the user types.
 */
import { files, printing, TaskError, TaskRunner } from "@paperlon/platform";
import { LoadingOverlay } from "../../elements/loading-overlay.tsx";
import { appRouter } from "../../navigation/app-router.ts";
import { whileAway } from "../../placements/while-away.ts";
import { DeBouncer } from "../actions/de-bouncer.ts";
import { reportFailure } from "../actions/document-actions.ts";
import type { FileModel } from "../store/file-model.ts";
import type { documentTasks } from "../store/tasks.ts";
import { showPasswordBottomSheet } from "./password-bottom-sheet.tsx";

const tasks = new TaskRunner<typeof documentTasks>();

/** Prints a PDF. `read` gives it as it is to be printed. */
export function printDocument(
  { file: { path } }: FileModel,
  read: () => Promise<Blob> = () => files.readBlob(path),
): void {
  DeBouncer.run(() => {
    void whileAway(async () => {
      const print = await LoadingOverlay.during(
        async () => {
          // Without a password `file` is undefined, which passes through as the result, so nothing
          // is printed and no failure is reported.
          const file = await openForPrinting(await read(), path);
          return file && printing.layoutPdf(file);
        },
        (error) => reportFailure([path], error, { mayBeGone: true }),
      );
      if (print) void appRouter.rest().then(print);
    });
  });
}

/** The browser can't ask for the password, and would keep to the limits. Undefined without it. */
async function openForPrinting(file: Blob, pdfFile: string): Promise<Blob | undefined> {
  try {
    return await tasks.run("removeProtection", { file });
  } catch (error) {
    // Only a missing password leads on to the question. Other errors reach `reportFailure` through
    // the overlay's handler.
    if (!(error instanceof TaskError) || error.code !== "password") throw error;
  }
  LoadingOverlay.hide();
  const password = await showPasswordBottomSheet({ type: "enter", pdfFile, content: file });
  if (!password) return undefined;
  // The overlay was hidden for the password sheet, but the work within `during` still goes on. A
  // failure of this second attempt isn't caught here and is reported like any other.
  LoadingOverlay.show();
  return tasks.run("removeProtection", { file, password });
}
