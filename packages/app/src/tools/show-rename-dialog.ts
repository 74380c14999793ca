import { AdVisibilityCubit } from "../elements/ad-visibility-cubit.ts";
import { DialogRename } from "../elements/dialog-rename.tsx";
import { registry } from "../state/holders.ts";

/** Asks what a tool's new file is to be called. Completes with nothing when the user gives up. */
export async function showRenameDialog(name: string): Promise<string | undefined> {
  const advertisements = registry.get(AdVisibilityCubit);
  advertisements.update(false);
  try {
    return await DialogRename.show(`${name}${Date.now()}`, async (newName) => newName, {
      isNew: true,
    });
  } finally {
    advertisements.update(true);
  }
}
