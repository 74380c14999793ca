/*
 * Holds one boolean that starts as false, takes the result of each `check`, and falls back to
 * false when the storage is lost.
 */
import { registry } from "../../state/holders.ts";
import { ValueCubit } from "../../state/value-cubit.ts";
import { StorageLostCubit } from "../store/document-search.ts";
import { PermissionUtil } from "./permission-util.ts";

/** Whether the documents can be read. */
export class StoragePermissionCubit extends ValueCubit<boolean> {
  constructor() {
    super(false);
    // Only the loss is passed on. When the storage is back, this stays false until the next
    // `check`.
    registry.get(StorageLostCubit).listen((isLost) => isLost && this.update(false));
  }

  async check(): Promise<void> {
    this.update(await PermissionUtil.checkStoragePermission());
  }
}
