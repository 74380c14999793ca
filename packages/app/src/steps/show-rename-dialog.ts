import { DialogRename } from "../documents/actions/dialog-rename.tsx";
import { withoutAdvertisements } from "../placements/ad-visibility-cubit.ts";

/**
 * Asks what a tool's new file is to be called, and proposes the tool's name with the time behind it.
 * Completes with nothing when the user gives up.
 */
export function showRenameDialog(
  name: string,
  proposal = `${name}${Date.now()}`,
  mayLeave?: () => Promise<boolean>,
): Promise<string | undefined> {
  return withoutAdvertisements(() =>
    DialogRename.show(proposal, async (newName) => newName, { isNew: true, mayLeave }),
  );
}
