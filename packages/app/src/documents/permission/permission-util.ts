import { DocumentSearch } from "../store/document-search.ts";

export const PermissionUtil = {
  /** Whether the folder that plays the phone's storage can be read. */
  checkStoragePermission: (): Promise<boolean> => DocumentSearch.isPossible(),
};
