import type { FileInfo } from "@paperlon/platform";
import { v1 as createId } from "uuid";
import { ToastUtil } from "../../elements/toast.tsx";
import { Global } from "../../global.ts";
import { L10n } from "../../l10n/l10n.ts";
import { appRouter } from "../../navigation/app-router.ts";
import { placements } from "../../placements/placements.ts";
import { SharedPreferencesManager } from "../../preferences/shared-preferences-manager.ts";
import { FileModel } from "../store/file-model.ts";
import { getFileType } from "../store/file-system-type.ts";

export const FileUtils = {
  /** Opens a listed document in the screen for its kind. */
  async openFileRoute(file: FileModel): Promise<void> {
    const asking = appRouter.top;
    await placements.show("interViewFile");
    // Another tap may have opened it meanwhile.
    if (appRouter.top === asking) open(file, "push");
  },

  /** Opens a file that came from outside in place of the screen that is there. */
  openFile(file: FileInfo): void {
    if (open(new FileModel({ id: createId(), file }), "replace")) return;
    appRouter.replace("ShellRoute");
    ToastUtil.showMess(L10n.tr.doNotSupport);
  },

  /** Opens a document, unless the user stays with what is open. A new user comes to it after the greeting. */
  async openFromNotification(file: FileModel): Promise<void> {
    placements.greetAfterNotification();
    if (SharedPreferencesManager.isFirstUseApp) Global.sharedFile = file.file;
    else if (await appRouter.leaveAll()) open(file, "pushAboveShell");
  },
};

/** False where there is no screen for such a file. */
function open(fileModel: FileModel, way: "push" | "replace" | "pushAboveShell"): boolean {
  const type = getFileType(fileModel.file.path);
  const fromReload = way === "replace";
  if (type === "others") return false;
  if (type === "pdf") appRouter[way]("ViewPdfRoute", { pdfFile: fileModel });
  else if (type === "image") appRouter[way]("ViewImageRoute", { fileModel, fromReload });
  else appRouter[way]("ViewFileRoute", { fileModel, fromReload });
  return true;
}
