import { ValueCubit } from "../state/value-cubit.ts";

/** Whether the documents can be read. */
export class StoragePermissionCubit extends ValueCubit<boolean> {
  constructor() {
    super(false);
  }
}
