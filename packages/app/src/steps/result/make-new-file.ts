import type { FileInfo } from "@paperlon/platform";
import { LoadingOverlay } from "../../elements/loading-overlay.tsx";
import { appRouter, type OpenRoute } from "../../navigation/app-router.ts";
import { showRenameDialog } from "../show-rename-dialog.ts";
import { type NewFileOptions, showNewFile } from "./show-new-file.ts";

interface NewFile extends NewFileOptions {
  /** What it is called with the time behind it, unless the user wants another name. */
  name: string;
  /** Makes it. The name is without its ending. */
  make: (fileName: string) => Promise<FileInfo>;
  /** What the user reads when it is there. */
  title: string;
  /** Tells the user that it could not be made. */
  onFailure: (error: unknown) => void;
}

/** What files were to be called that could not be made, by the page where the user may try again. */
const unusedNames = new WeakMap<OpenRoute, string>();

/** Has the user name a file, makes it and shows it. After a failure the tool is as it was. */
export async function makeNewFile(file: NewFile): Promise<void> {
  const { name, make, title, onFailure, ...options } = file;
  const page = appRouter.top!;
  const fileName = await showRenameDialog(name, unusedNames.get(page));
  if (!fileName) return;
  unusedNames.set(page, fileName);
  const made = await LoadingOverlay.during(() => make(fileName), onFailure);
  if (!made) return;
  unusedNames.delete(page);
  showNewFile(made, title, options);
}
