import { appRouter } from "../../navigation/app-router.ts";
import { placements } from "../../placements/placements.ts";
import type { FileModel } from "../store/file-model.ts";
import type { TabBarType } from "../store/tab-bar-type.ts";

export const FileUtils = {
  /** Opens a listed document in the screen for its kind. */
  async openFileRoute(file: FileModel, kind: TabBarType): Promise<void> {
    await placements.show("interViewFile");
    if (kind === "pdf") appRouter.push("ViewPdfRoute", { pdfFile: file, fromReload: false });
    else if (kind !== "all")
      appRouter.push("ViewFileRoute", { fileModel: file, fromReload: false });
  },
};
