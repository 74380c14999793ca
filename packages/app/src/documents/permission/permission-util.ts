import { files, storagePath } from "@paperlon/platform";

export const PermissionUtil = {
  /** Whether the folder that plays the phone's storage can be read. */
  async checkStoragePermission(): Promise<boolean> {
    try {
      for await (const _ of files.walk(storagePath, [])) break;
      return true;
    } catch {
      return false;
    }
  },
};
