import { ValueCubit } from "../../state/value-cubit.ts";
import { PermissionUtil } from "./permission-util.ts";

/** Whether the documents can be read. */
export class StoragePermissionCubit extends ValueCubit<boolean> {
  constructor() {
    super(false);
  }

  async check(): Promise<void> {
    this.update(await PermissionUtil.checkStoragePermission());
  }
}
