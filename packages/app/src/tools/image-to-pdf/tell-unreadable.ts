import { isolate } from "../../documents/store/file-name.ts";
import { showToast } from "../../elements/toast.tsx";
import { L10n } from "../../l10n/l10n.ts";

/** Tells the user which picture can't be used. */
export function tellUnreadable({ name }: File): void {
  showToast(`${isolate(name)}: ${L10n.tr.unreadableText}`);
}
