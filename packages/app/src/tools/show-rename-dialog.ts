import { DialogRename } from "../documents/actions/dialog-rename.tsx";
import { withoutAdvertisements } from "../elements/ad-visibility-cubit.ts";

/** Asks what a tool's new file is to be called. Completes with nothing when the user gives up. */
export function showRenameDialog(name: string): Promise<string | undefined> {
  return withoutAdvertisements(() =>
    DialogRename.show(`${name}${Date.now()}`, async (newName) => newName, { isNew: true }),
  );
}
